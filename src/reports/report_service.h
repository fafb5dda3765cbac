#pragma once

#include "reports/job_doc.h"
#include "reports/print_service.h"
#include "util/background.h"

// The one place where a finished document leaves the program.
// Everything that takes time happens in the background; failures are thrown as `ShownError`.
class ReportService {
public:
    ReportService(const QString& documentsFolder, std::unique_ptr<PrintService> printing);

    // The shop's folders for its documents; made when they are missing.
    QString reportsDir() const;
    QString exportsDir() const;
    QString backupsDir() const;

    Task<QByteArray> build(JobDoc doc, JobRecords records, Issuer issuer);

    // Saves into the reports folder, in place of a file of that name, and gives its path.
    Task<QString> saveBytes(QByteArray bytes, QString fileName);
    // Shows the file in its folder.
    Task<> reveal(QString path);

    Task<QList<Printer>> printers();
    Task<PrintResult> print(PrintJob job);

private:
    QString folder(const char* name) const;

    QString documentsFolder;
    std::unique_ptr<PrintService> printing;
    Background background;
};

// A name that stays inside its folder on every system. Ordinary names stay as they are.
QString safeFileName(QString name);
