#include "ui/documents/reports.h"

ReportService& reports() {
    static ReportService service(*store, systemPrintService());
    return service;
}
