#pragma once

#include "util/task.h"

#include <QString>
#include <chrono>
#include <optional>

// Asks for a new PIN, twice; none when cancelled. Stores nothing.
Task<std::optional<QString>> newPinDialog(QString name);

// Asks a person for their PIN and signs them in; false when cancelled.
Task<bool> signInDialog(QString name);

// "Wrong PIN", and how long that person has to wait before the next try counts.
QString wrongPinText(const QString& name);
// The seconds until something works again, as they are told.
int secondsToWait(std::chrono::microseconds left);
