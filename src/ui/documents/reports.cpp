#include "ui/documents/reports.h"
#include "ui/kit/messages.h"

ReportService* otherReports = nullptr;

ReportService& reports() {
    if (otherReports) return *otherReports;
    static std::unique_ptr<ReportService> service;
    static const AppStore* servedShop = nullptr;
    // Never for a shop that has been closed meanwhile.
    if (std::exchange(servedShop, &shopKeeper()) != &shopKeeper())
        service = std::make_unique<ReportService>(shopKeeper(), systemPrintService());
    return *service;
}

static Task<> revealFirst(QStringList paths) {
    if (!paths.isEmpty()) co_await reports().reveal(paths[0]);
}
std::function<Task<>(QStringList)> deliverFiles = revealFirst;

Task<> handOver(QStringList paths) {
    try {
        co_await deliverFiles(paths);
    } catch (const std::exception&) {
        friendlyError(std::current_exception()); // into the debug log
    }
}
