#pragma once

#include "data/store.h"

// What the shop writes to its customers, before anybody edits it.

// The shop's own text for a kind of message, else the built-in one.
QString templateOf(MessageKind kind, const AppSettings& settings);
QString builtInTemplate(MessageKind kind);

// With everything in braces filled in for the job.
QString fillMessage(const QString& text, const Job& job, const AppStore& shop);
inline QString messageFor(MessageKind kind, const Job& job, const AppStore& shop) {
    return fillMessage(templateOf(kind, shop.settings), job, shop);
}

struct Placeholder {
    QString name, help;
};
QList<Placeholder> messagePlaceholders();

QString appointmentReminder(const Appointment& appointment, const AppStore& shop);
