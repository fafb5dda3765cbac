#pragma once

#include "util/task.h"

#include <QString>

// Asks at what time today the customer will come for the device.
Task<> pickPickupTime(QString jobId);
