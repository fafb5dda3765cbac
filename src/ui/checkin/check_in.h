#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// Taking a device in for repair.

struct NewJob {
    QString id;
    bool print = false; // its receipt and label
};

// Opens the check-in page, perhaps with a customer or a device already chosen. None when it was left without
// a new job, and at once when it is open already: then it just goes on.
Task<std::optional<NewJob>> showCheckIn(QString customerId = {}, QString deviceId = {});
