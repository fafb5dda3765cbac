#pragma once

#include "data/store.h"
#include "reports/job_doc.h"
#include "reports/print_service.h"

#include <functional>

// The one place where a finished document leaves the program. Documents are made from copies, and everything
// that takes time happens in the background. Failures are thrown, with a text that can be shown.
class ReportService {
public:
    ReportService(AppStore& store, std::unique_ptr<PrintService> printing)
        : store(store)
        , printing(std::move(printing)) {}

    Task<QByteArray> build(JobDoc doc, const Job& job);
    Task<QByteArray> build(const CombinedInvoice& invoice);
    // Any other document, in the language of its customer, else in the shop's. `make` runs in the background
    // and holds copies only.
    using Make = std::function<QByteArray(const Issuer&)>;
    Task<QByteArray> build(std::optional<Customer> customer, Make make);
    // A document for the people in the shop, in the language of their screen.
    Task<QByteArray> buildForScreen(Make make);

    // Saves into the reports folder, in place of a file of that name, and gives its path.
    Task<QString> saveBytes(QByteArray bytes, QString fileName);
    // A picture of the document's first page beside it, for messages.
    Task<QString> savePicture(QByteArray pdf, QString fileName);
    Task<> reveal(QString path);
    Task<> open(QString path);
    Task<> attachToEmail(QString path);

    Task<QList<Printer>> printers();
    Task<PrintResult> print(PrintJob job);
    // Remembers that the shop has printed or shared a document of its own.
    void markPrinted();

private:
    AppStore& store;
    std::unique_ptr<PrintService> printing;
    Background background;
    Background printingThreads{4}; // a printer that is slow holds up no document
};

// A name that stays inside its folder on every system. Ordinary names stay as they are.
QString safeFileName(QString name);
