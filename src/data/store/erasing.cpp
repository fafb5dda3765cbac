#include "data/records.h"
#include "data/store.h"

// Emptying the shop: its business, everything, or only the sample it was tried out with.

void AppStore::clearAll() {
    if (readOnly()) return;
    const Edit edit(*this);
    for (const Ref<Job>& job : jobs) deleteMedia(job->mediaFiles());
    for (const Ref<Purchase>& purchase : purchases)
        if (purchase->photo) deleteMedia({*purchase->photo});
    const auto clear = [](auto&... lists) { (lists.clear(), ...); };
    clear(customers, devices, jobs, sales, cashUps, purchases, invoices, orders, timeEntries, todayNotes);
    settings.demoIds.clear();
    resetCounters();
}

// The shop's pictures and files stay: the backup made before may be all that lists them.
void AppStore::resetAll() {
    static_cast<ShopData&>(*this) = ShopData();
    signedIn.reset();
    if (!readOnly()) startAfresh();
    changed();
}

void AppStore::resetCounters() {
    for (const auto counter :
         {&AppSettings::nextJobNumber, &AppSettings::nextInvoiceNumber, &AppSettings::nextReceiptNumber,
          &AppSettings::nextCreditNoteNumber, &AppSettings::nextOrderNumber})
        settings.*counter = 1;
}

// --- The sample ---

static QSet<QString> sampleIds(const AppSettings& settings) {
    return {settings.demoIds.begin(), settings.demoIds.end()};
}

bool AppStore::hasDemoData() const {
    const QSet<QString> sample = sampleIds(settings);
    const auto isSample = [&](const auto& record) { return sample.contains(record.id); };
    return !sample.isEmpty() && (anyRecord(customers, isSample) || anyRecord(sales, isSample));
}

void AppStore::removeDemoData() {
    if (readOnly()) return;
    const Edit edit(*this);
    const QSet<QString> sample = sampleIds(settings);
    const auto isSample = [&](const auto& record) { return sample.contains(record->id); };

    removeSampleSales(sample);
    for (const Ref<Purchase>& purchase : purchases)
        if (isSample(purchase)) purchaseStock(*purchase, -1);
    std::erase_if(purchases, isSample);
    std::erase_if(orders, isSample);
    std::erase_if(todayNotes, isSample);
    removeJobs([&](const Job& job) { return sample.contains(job.id); });
    removeSamplePeople(sample);

    settings.demoIds.clear();
    if (!hasRealDocuments()) resetCounters();
    log(tr("Sample data removed"));
}

void AppStore::removeSampleSales(const QSet<QString>& sample) {
    for (const Ref<Sale>& sale : sales) {
        if (!sample.contains(sale->id) || sale->voidedAt) continue;
        for (int i = 0; i < sale->lines.size(); ++i) {
            double sold = sale->lines[i].qty;
            for (const CreditNote& note : sale->creditNotes) sold -= note.restockedQty(i);
            moveStock(sale->lines[i].itemId, sold);
        }
    }
    std::erase_if(sales, [&](const Ref<Sale>& sale) { return sample.contains(sale->id); });
}

// The shop may have begun to work with a sample customer or device: what a real record names stays.
void AppStore::removeSamplePeople(const QSet<QString>& sample) {
    QSet<QString> named;
    for (const auto& job : jobs) named << job->customerId << job->deviceId;
    for (const auto& appointment : appointments)
        named << appointment->customerId << appointment->deviceId.value_or(QString());
    for (const auto& used : usedDevices) named << used->sellerId << used->deviceId;
    for (const auto& sale : sales) named << sale->customerId.value_or(QString());
    for (const auto& invoice : invoices) named << invoice->customerId;
    const auto goes = [&](const auto& record) {
        return sample.contains(record->id) && !named.contains(record->id);
    };

    std::erase_if(devices, goes);
    for (const auto& device : devices) named << device->customerId;
    std::erase_if(customers, goes);
}
