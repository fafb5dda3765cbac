#pragma once

#include "probing/device_report.h"
#include "util/task.h"

// The verification report as a paper.

Task<> saveVerification(DeviceReport report); // and a picture of its first page, to send on
Task<> previewVerification(DeviceReport report);
Task<> shareVerification(DeviceReport report);
