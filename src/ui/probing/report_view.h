#pragma once

#include "probing/device_report.h"
#include "ui/kit/element.h"
#include "util/task.h"

// A phone's report on the screen. Parts that somebody has to look at can be tapped.
Element reportView(const DeviceReport& report, std::function<void(int section, int row)> confirm);

// Asks what somebody saw, and gives the row with the answer; none when the question was left.
Task<std::optional<ReportRow>> askAboutPart(ReportRow part);
