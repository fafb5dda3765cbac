#pragma once

#include "probing/device_report.h"
#include "util/task.h"

// Asks whose phone it is, and opens a new job with the report as its diagnosis.
Task<> askForJobFrom(DeviceReport report);
