#include "data/getting_started.h"
#include "data/records.h"
#include "data/store.h"

QString hintOf(StartStep step) {
    switch (step) {
    case StartStep::shop: return tr("The name, address and logo go at the top of every receipt.");
    case StartStep::device: return tr("Customer, device, photos and a signature on one page.");
    case StartStep::printed: return tr("Open a job and choose what to print.");
    case StartStep::backup: return tr("One file with everything, kept where you choose.");
    case StartStep::customers: return tr("From a spreadsheet, or one at a time.");
    }
    return {};
}

QList<StartProgress> gettingStarted(const AppStore& shop) {
    const QStringList& sample = shop.settings.demoIds;
    const auto isReal = [&](const auto& record) { return !sample.contains(record.id); };
    return {{StartStep::shop, !shop.settings.businessName.trimmed().isEmpty()},
            {StartStep::device, anyRecord(shop.jobs, isReal)},
            {StartStep::printed, shop.settings.printedOnce},
            {StartStep::backup, shop.lastAnyBackupAt().has_value()},
            {StartStep::customers, anyRecord(shop.customers, isReal)}};
}

bool gettingStartedVisible(const AppStore& shop) {
    if (shop.settings.gettingStartedDismissed || shop.settings.hideGetReady || shop.memberClient)
        return false;
    return !std::ranges::all_of(gettingStarted(shop), &StartProgress::done);
}

void showGettingStartedAgain(AppSettings& settings) {
    settings.gettingStartedDismissed = settings.hideGetReady = false;
}
