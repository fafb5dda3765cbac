#pragma once

#include "reports/report_service.h"

// The program's one report service, over the open shop and this system's printers.
ReportService& reports();

// Tests put their own in its place.
extern ReportService* otherReports;

// Hands files that the program has written to the person: the first is shown in its folder.
Task<> deliverFiles(QStringList paths);
