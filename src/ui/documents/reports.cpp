#include "ui/documents/reports.h"

#include <QStandardPaths>

ReportService& reports() {
    static ReportService service(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation),
                                 systemPrintService());
    return service;
}
