#pragma once

#include "data/store.h"

// A message on its way to a customer. It is on its own: whatever becomes of the screen that it was sent from,
// what was delivered is noted on the job and told, and so is what went wrong.
struct OutgoingMessage {
    QString jobId;
    MessageKind kind = MessageKind::custom;
    QString text;

    // Notes on the job that it went out that way, and tells the person here, if there is something to tell.
    void delivered(const QString& channel, const QString& told) const;
};
