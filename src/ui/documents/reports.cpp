#include "ui/documents/reports.h"

ReportService* otherReports = nullptr;

ReportService& reports() {
    if (otherReports) return *otherReports;
    static ReportService service(shopKeeper(), systemPrintService());
    return service;
}

Task<> deliverFiles(QStringList paths) {
    if (!paths.isEmpty()) co_await reports().reveal(paths[0]);
}
