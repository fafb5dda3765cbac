#pragma once

#include "reports/report_service.h"

// The program's one report service, over this person's documents folder and this system's printers.
ReportService& reports();
