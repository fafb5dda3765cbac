#pragma once

#include "probing/device_report.h"
#include "util/task.h"

// Opens the page that saves everything a phone tells about itself, for the program's maker. Ends when it is
// closed.
Task<> probePhone(UsbDevice device);
