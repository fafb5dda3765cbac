#pragma once

#include "reports/report_service.h"

// The program's one report service, over the open shop and this system's printers.
ReportService& reports();

// Tests put their own in its place.
extern ReportService* otherReports;
