#pragma once

#include "models/choices.h"
#include "util/task.h"

// After a step of the repair: sends the message by itself where the shop wants that, else offers to write
// one.
Task<> tellTheCustomer(QString jobId, MessageKind kind);

// Offers it to who sits here, until they take it or close it. Nothing for a customer who can't be reached.
// What went wrong before is said first.
void offerToWrite(const QString& jobId, MessageKind kind, const QString& problem = {});
