#include "reports/report_service.h"

#include "data/folders.h"
#include "data/records.h"
#include "reports/desktop.h"
#include "util/files.h"

#include <algorithm>

QString safeFileName(QString name) {
    for (QChar& sign : name)
        if (sign == '/' || sign == '\\' || sign == ':' || sign.category() == QChar::Other_Control) sign = '_';
    const bool onlyDots = std::ranges::all_of(name, [](QChar sign) { return sign == '.'; });
    return onlyDots ? QString(std::max<qsizetype>(name.size(), 1), '_') : name;
}

template <class T> static std::optional<T> copyOf(const Ref<T>& record) {
    return record ? std::optional(*record) : std::nullopt;
}

Task<QByteArray> ReportService::build(JobDoc doc, const Job& job) {
    const JobRecords records{job, copyOf(store.customer(job.customerId)), copyOf(store.device(job.deviceId))};
    const Issuer issuer{store.settings, QDir(store.mediaDir())};
    co_return co_await background.run([=] { return ::build(doc, records, issuer); });
}

Task<QString> ReportService::saveBytes(QByteArray bytes, QString fileName) {
    const QString path = reportsFolder() + "/" + safeFileName(fileName);
    co_await background.run([=] { writeFile(path, bytes); });
    co_return path;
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
    const PrintResult result = co_await printingThreads.run([=, this] { return printing->print(job); });
    if (result == PrintResult::printed) markPrinted();
    co_return result;
}

// Printing the sample to try the program out doesn't count.
void ReportService::markPrinted() {
    if (store.settings.printedOnce || store.memberClient || store.readOnly()) return;
    const auto isReal = [&](const auto& record) { return !store.settings.demoIds.contains(record.id); };
    const bool hasReal = anyRecord(store.jobs, isReal) || anyRecord(store.sales, isReal);
    if (store.hasDemoData() && !hasReal) return;
    const AppStore::Edit edit(store, {.quietly = true});
    store.settings.printedOnce = true;
}
