/*
 * Builds documents and sends them on: to a file, a picture, the desktop, an email or a printer.
 * The `build` calls gather records from the store, put them into a `Make` and meet in the overload
 * that runs it in the background in the right language. Store and settings are read before or
 * after the background work, not within it. Saving, showing and printing then take the finished
 * bytes or a path.
 */
#include "reports/report_service.h"

#include "data/folders.h"
#include "data/job_invoice.h"
#include "data/records.h"
#include "reports/combined_invoice.h"
#include "reports/desktop.h"
#include "reports/document_language.h"
#include "reports/pdf_preview.h"
#include "util/files.h"

#include <algorithm>

// "a/b:c" becomes "a_b_c". A name made only of dots could mean a folder, so ".." becomes "__". An
// empty name passes the same test, as it has no other sign, and becomes "_".
QString safeFileName(QString name) {
    for (QChar& sign : name)
        if (QStringView(u"/\\:?*\"<>|").contains(sign) || sign.category() == QChar::Other_Control) sign = '_';
    const bool onlyDots = std::ranges::all_of(name, [](QChar sign) { return sign == '.'; });
    return onlyDots ? QString(std::max<qsizetype>(name.size(), 1), '_') : name;
}

// A job on a combined invoice has no other: two papers with one number would be two invoices.
Task<QByteArray> ReportService::build(JobDoc doc, const Job& job) {
    // Only invoices are redirected; other documents of the same job are still built for the job
    // alone.
    if (const auto combined = doc == JobDoc::invoice ? combinedInvoiceOf(store, job) : nullptr)
        return build(*combined);
    const JobRecords records{job, copyOf(store.customer(job.customerId)), copyOf(store.device(job.deviceId))};
    // `::build` is the free function, not one of these methods. The records are captured by value,
    // as the work may run after this call has returned.
    return build(records.customer, [=](const Issuer& issuer) { return ::build(doc, records, issuer); });
}

Task<QByteArray> ReportService::build(const CombinedInvoice& invoice) {
    const CombinedBill bill = combinedBill(store, invoice);
    return build(bill.customer, [=](const Issuer& issuer) { return buildCombinedInvoice(bill, issuer); });
}

// The parameters are taken by value because a coroutine keeps those in its own frame while it
// waits; a reference could point to something gone by then.
Task<QByteArray> ReportService::build(std::optional<Customer> customer, Make make) {
    const Issuer issuer{store.settings, QDir(store.mediaDir())};
    co_return co_await background.run([=] {
        return inDocumentLanguage(issuer.settings, customer ? &*customer : nullptr,
                                  [&] { return make(issuer); });
    });
}

Task<QByteArray> ReportService::buildForScreen(Make make) {
    const Issuer issuer{store.settings, QDir(store.mediaDir())};
    co_return co_await background.run(
        [=] { return Fmt::with(issuer.settings, [&] { return make(issuer); }); });
}

// The path is returned only after writing has succeeded; a failure is thrown to whoever awaits it.
Task<QString> ReportService::saveBytes(QByteArray bytes, QString fileName) {
    const QString path = reportsFolder() + "/" + safeFileName(fileName);
    co_await background.run([=] { writeFile(path, bytes); });
    co_return path;
}

Task<QString> ReportService::savePicture(QByteArray pdf, QString fileName) {
    const QByteArray picture = co_await background.run([=] { return pictureOfFirstPage(pdf); });
    // Only the last ending is replaced: "Receipt_12.pdf" becomes "Receipt_12.png".
    co_return co_await saveBytes(picture, QFileInfo(fileName).completeBaseName() + ".png");
}

Task<> ReportService::reveal(QString path) {
    co_await background.run([=] { showInFolder(path); });
}

Task<> ReportService::open(QString path) {
    co_await background.run([=] { openFile(path); });
}

Task<> ReportService::attachToEmail(QString path) {
    co_await background.run([=] { ::attachToEmail(path); });
}

Task<QList<Printer>> ReportService::printers() {
    co_return co_await background.run([this] { return printing->printers(); });
}

Task<PrintResult> ReportService::print(PrintJob job) {
    // Set here from the shop's country, so whatever the caller put there is overwritten.
    job.shopUsesLetter = QStringList{"US", "CA"}.contains(store.settings.countryCode);
    const PrintResult result = co_await printingThreads.run([=, this] { return printing->print(job); });
    // A job that is still waiting doesn't count, and a thrown failure never gets this far.
    if (result == PrintResult::printed) markPrinted();
    co_return result;
}

// Printing the sample to try the program out doesn't count.
void ReportService::markPrinted() {
    // Once set, the flag isn't written again, nor is it by a client or when the store is read
    // only.
    if (store.settings.printedOnce || store.memberClient || store.readOnly()) return;
    const auto isReal = [&](const auto& record) { return !store.settings.demoIds.contains(record.id); };
    const bool hasReal = anyRecord(store.jobs, isReal) || anyRecord(store.sales, isReal);
    // With demo data, one job or sale whose id isn't among the demo ids is enough to go on.
    if (store.hasDemoData() && !hasReal) return;
    const AppStore::Edit edit(store, {.quietly = true});
    store.settings.printedOnce = true;
}
