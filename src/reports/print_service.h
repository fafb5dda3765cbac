#pragma once

#include <QList>
#include <QSizeF>
#include <QString>
#include <memory>

struct Printer {
    QString name;
    bool isDefault = false;
};

struct PrintJob {
    QString printer, title;
    QByteArray pdf;
    QSizeF paper; // in points, as high as the page: rolls are cut there
    int copies = 1;
    bool shopUsesLetter = false; // the usual sheet of its country, in place of A4
};

// Waiting: the printer has the document, but is paused, out of paper or busy.
enum class PrintResult { printed, waiting };

// The system's printing. Its calls wait for the printer, so they belong in the background; failures are
// thrown as `ShownError`.
class PrintService {
public:
    virtual ~PrintService() = default;
    virtual QList<Printer> printers() = 0;
    virtual PrintResult print(const PrintJob& job) = 0;
};

std::unique_ptr<PrintService> systemPrintService();
