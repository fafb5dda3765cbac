#include "data/records.h"
#include "data/store.h"

// The library of manuals and service links.

Records<ManualEntry> AppStore::manualsFor(const Device& device) const {
    Records<ManualEntry> found = recordsWhere(
        manuals, [&](const ManualEntry& manual) { return manual.matches(device.brand, device.model); });
    std::ranges::stable_sort(found, {}, [](const Ref<ManualEntry>& manual) {
        const int rank = !manual->model.isEmpty() ? 0 : !manual->brand.isEmpty() ? 1 : 2;
        return std::pair(rank, manual->title.toLower());
    });
    return found;
}

Ref<ManualEntry> AppStore::addManual(ManualEntry manual) {
    const Edit edit(*this);
    manual.brand = manual.brand.trimmed();
    manual.model = manual.model.trimmed();
    const Ref<ManualEntry> added = add(std::move(manual));
    log(tr("Manual added: {title}", {{"title", added->title}}));
    return added;
}

Task<Ref<ManualEntry>> AppStore::addManualFile(QByteArray bytes, QString extension, QString brand,
                                               QString model, QString title) {
    const QString file = co_await saveMedia(bytes, "manual", extension);
    co_return addManual({.title = title, .brand = brand, .model = model, .file = file});
}

Ref<ManualEntry> AppStore::addManualLink(const QString& address, const QString& brand, const QString& model,
                                         const QString& title) {
    return addManual({.title = title, .brand = brand, .model = model, .url = address.trimmed()});
}

void AppStore::deleteManual(Ref<ManualEntry> manual) {
    const Edit edit(*this);
    manual = stored(manual);
    if (!manual) return;
    erase(manual);
    if (manual->file) deleteMedia({*manual->file});
    log(tr("Manual deleted: {title}", {{"title", manual->title}}));
}
