#include "network/own_numbers.h"

#include "l10n/l10n.h"
#include "network/accept_push.h"

#include <algorithm>

bool hasProvisionalNumbers(const ShopData& shop) {
    const auto isProvisional = [](const auto& record) { return AppStore::isTempNumber(record->number); };
    const auto hasCreditNote = [](const auto& record) {
        return std::ranges::any_of(record->creditNotes, &AppStore::isTempNumber, &CreditNote::number);
    };
    return std::ranges::any_of(shop.jobs,
                               [&](const Ref<Job>& job) {
                                   return isProvisional(job) || hasCreditNote(job) ||
                                          AppStore::isTempNumber(job->invoiceNumber.value_or(QString()));
                               }) ||
           std::ranges::any_of(
               shop.sales, [&](const auto& sale) { return isProvisional(sale) || hasCreditNote(sale); }) ||
           std::ranges::any_of(shop.invoices, isProvisional) ||
           std::ranges::any_of(shop.orders, isProvisional);
}

// As the main computer does it: these records count as pushed by another computer.
Task<> numberOwnDocuments(LinkedShop& shop, NetworkFiles& files, std::string deviceId) {
    const auto journal = co_await Journal::open(files, false);
    GivenNumbers numbers;
    for (;;) {
        Fingerprints known;
        Push push{.device = deviceId};
        const auto everything = shop.all();
        const auto choose = [&] {
            for (const auto& [key, version] : everything) {
                known.set(key, version);
                if (key != settingsKey && version.text().find("T-") != std::string::npos)
                    push.changes.push_back({.col = key.col,
                                            .id = key.id,
                                            .record = version,
                                            .at = Time::now(),
                                            .device = deviceId,
                                            .from = version});
            }
        };
        co_await files.aside(choose);
        const auto result = co_await acceptPush(shop, known, *journal, numbers, std::move(push), files);
        std::vector<StoredRecord> records;
        std::vector<RecordKey> keys;
        for (const auto& change : result.changes) {
            records.push_back({change.key(), change.record});
            keys.push_back(change.key());
        }
        const auto present = shop.versions(keys);
        bool isStill = true; // nobody has changed one of them meanwhile
        for (size_t i = 0; i < keys.size(); ++i) isStill &= present[i].sameAs(known[keys[i]]);
        if (!isStill) continue;
        shop.edit([&] {
            shop.apply(records);
            for (const auto& [temporary, real] : numbers.given)
                shop.log(tr("{temp} numbered {number}",
                            {{"temp", QString::fromStdString(temporary.substr(temporary.find(' ') + 1))},
                             {"number", QString::fromStdString(real)}}));
        });
        co_return;
    }
}
