#pragma once

#include "reports/report_service.h"

// The program's one report service, over the open shop and this system's printers.
ReportService& reports();

// Tests put their own in its place.
extern ReportService* otherReports;

// Hands files that the program has written to the person: the first is shown in its folder.
extern std::function<Task<>(QStringList paths)> deliverFiles;
// The same after a message that says where they are: what was written hasn't failed when no folder opens.
Task<> handOver(QStringList paths);
