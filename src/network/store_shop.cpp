#include "network/store_shop.h"

#include "data/changes.h"
#include "models/fields.h"

#include <QDebug>
#include <algorithm>
#include <unordered_set>

namespace {

template <class T> std::string written(const void* record) {
    return writeRecord(*static_cast<const T*>(record));
}
template <class T> Version versionOf(const Ref<T>& record) {
    if (!record) return {};
    return {record, &written<T>};
}

struct Counter {
    std::string_view key;
    int AppSettings::*value;
};
constexpr Counter counters[] = {{"nextJobNumber", &AppSettings::nextJobNumber},
                                {"nextInvoiceNumber", &AppSettings::nextInvoiceNumber},
                                {"nextReceiptNumber", &AppSettings::nextReceiptNumber},
                                {"nextCreditNoteNumber", &AppSettings::nextCreditNoteNumber},
                                {"nextOrderNumber", &AppSettings::nextOrderNumber}};

// What a closed job no longer needs isn't kept on any computer.
void tidy(Job& job) {
    if (job.status != JobStatus::collected && job.status != JobStatus::cancelled) return;
    job.unlockCode.clear();
    job.unlockPattern.clear();
}
template <class T> void tidy(T&) {}

// None when it can't be read.
template <class T> Ref<T> recordOf(const Version& version) {
    if (const auto own = version.recordWrittenBy(&written<T>)) return std::static_pointer_cast<const T>(own);
    try {
        T read = readRecord<T>(version.text());
        tidy(read);
        return std::make_shared<const T>(std::move(read));
    } catch (const UnreadableData& error) {
        qWarning() << "shop link: a record was skipped:" << error.what();
        return {};
    }
}

} // namespace

StoreShop::StoreShop(AppStore& store)
    : store(store) {}

std::vector<StoredRecord> StoreShop::all() {
    last = {};
    settings.reset();
    activityIds.clear();
    return touched();
}

std::vector<StoredRecord> StoreShop::touched() {
    std::vector<StoredRecord> records;
    std::unordered_set<std::string> newLines;
    eachChange(last, store, [&]<class T>(const char* list, const Ref<T>& before, const Ref<T>& now) {
        const std::string id = idOf(now ? now : before);
        if constexpr (std::is_same_v<T, ActivityEntry>) {
            if (before) activityIds.erase(before.get());
            // After a restore, a line gives way to one that says the same: it hasn't gone.
            if (now)
                newLines.insert(id);
            else if (newLines.contains(id))
                return;
        }
        records.push_back({{list, id}, versionOf(now)});
    });
    if (!settings || !sameRecord(*settings, store.settings)) {
        settings = std::make_shared<AppSettings>(store.settings);
        records.push_back({settingsKey, versionOf(settings)});
    }
    if (!records.empty()) last = store;
    return records;
}

const std::string& StoreShop::idOf(const Ref<ActivityEntry>& entry) {
    auto& [kept, id] = activityIds[entry.get()];
    if (!kept) kept = entry, id = recordId(readJson(writeRecord(*entry)));
    return id;
}

template <class T> std::optional<size_t> StoreShop::placeOf(const Records<T>& list, const std::string& id) {
    if constexpr (std::is_same_v<T, ActivityEntry>) {
        // Nearly always one of the last.
        const auto found =
            std::find_if(list.rbegin(), list.rend(), [&](const auto& entry) { return idOf(entry) == id; });
        if (found == list.rend()) return {};
        return size_t(list.rend() - found) - 1;
    } else
        return std::get<IdIndex<T>>(indexes).placeOf(list, QString::fromStdString(id));
}

Version StoreShop::record(const RecordKey& key) {
    if (key == settingsKey) return versionOf<AppSettings>(std::make_shared<AppSettings>(store.settings));
    Version found;
    ShopData::eachList(std::as_const(store), [&]<class T>(const char* name, const Records<T>& list) {
        if (key.col != name) return;
        if (const auto place = placeOf(list, key.id)) found = versionOf(list[*place]);
    });
    return found;
}

std::vector<Version> StoreShop::versions(const std::vector<RecordKey>& keys) {
    std::unordered_map<std::string, std::vector<size_t>> byList;
    for (size_t i = 0; i < keys.size(); ++i) byList[keys[i].col].push_back(i);
    std::vector<Version> found(keys.size());
    ShopData::eachList(std::as_const(store), [&]<class T>(const char* name, const Records<T>& list) {
        const auto wanted = byList.find(name);
        if (wanted == byList.end()) return;
        const auto find = finder(list, wanted->second.size());
        for (const size_t i : wanted->second)
            if (const auto place = find(keys[i].id)) found[i] = versionOf(list[*place]);
    });
    for (const size_t i : byList[settingsKey.col]) found[i] = record(keys[i]);
    return found;
}

template <class T>
std::function<std::optional<size_t>(const std::string&)> StoreShop::finder(const Records<T>& list,
                                                                           size_t count) {
    if (count <= 20) return [&list, this](const std::string& id) { return placeOf(list, id); };
    std::unordered_map<std::string, size_t> places;
    for (size_t i = 0; i < list.size(); ++i) places.emplace(idOf(list[i]), i);
    return [places = std::move(places)](const std::string& id) -> std::optional<size_t> {
        const auto found = places.find(id);
        return found == places.end() ? std::nullopt : std::optional(found->second);
    };
}

Version StoreShop::prepared(const RecordKey& key, const Version& version) const {
    if (key == settingsKey) return versionOf(recordOf<AppSettings>(version));
    Version made;
    ShopData::eachList(std::as_const(store), [&]<class T>(const char* name, const Records<T>&) {
        if (key.col == name) made = versionOf(recordOf<T>(version));
    });
    return made;
}

void StoreShop::apply(const std::vector<StoredRecord>& records) {
    std::unordered_map<std::string, std::vector<const StoredRecord*>> byList;
    for (const auto& record : records) byList[record.key.col].push_back(&record);
    const AppStore::Edit edit(store);
    ShopData::eachList(store, [&](const char* name, auto& list) {
        if (const auto found = byList.find(name); found != byList.end()) apply(list, found->second);
    });
    if (const auto found = byList.find(settingsKey.col); found != byList.end())
        if (const Version& version = found->second.back()->version)
            if (const auto read = recordOf<AppSettings>(version)) store.settings = *read;
}

template <class T> void StoreShop::apply(Records<T>& list, const std::vector<const StoredRecord*>& records) {
    const auto find = finder(list, records.size());
    std::unordered_map<std::string, size_t> added;
    std::unordered_map<const T*, bool> gone;
    for (const StoredRecord* record : records) {
        auto place = find(record->key.id);
        if (const auto fresh = added.find(record->key.id); fresh != added.end()) place = fresh->second;
        if (!record->version) {
            if (place) gone[list[*place].get()] = true;
            continue;
        }
        const Ref<T> fresh = recordOf<T>(record->version);
        if (!fresh) continue;
        gone.erase(fresh.get()); // deleted and brought back
        if (place)
            list[*place] = fresh;
        else {
            added.emplace(record->key.id, list.size());
            list.push_back(fresh);
        }
    }
    if (!gone.empty()) std::erase_if(list, [&](const Ref<T>& record) { return gone.contains(record.get()); });
}

Task<bool> StoreShop::save() {
    store.saveQuietly();
    return store.flush();
}

void StoreShop::edit(const std::function<void()>& work) {
    const AppStore::Edit edit(store);
    work();
}

void StoreShop::log(const QString& text) {
    const AppStore::Edit edit(store);
    store.log(text);
}

bool StoreShop::mayChangeSettings(const std::string& person) const {
    if (!store.lockEnabled()) return true;
    const StaffProfile* profile = store.profileOf(QString::fromStdString(person));
    return profile && profile->owner;
}

std::string StoreShop::takeNumber(NumberKind kind, Time date) {
    const AppStore::Edit edit(store);
    return store.formatNumber(kind, store.takeCounter(kind), date).toStdString();
}

void StoreShop::raiseCounter(const std::string& key, qint64 atLeast) {
    for (const Counter& counter : counters) {
        if (counter.key != key || store.settings.*counter.value >= atLeast) continue;
        const AppStore::Edit edit(store);
        store.settings.*counter.value = int(atLeast);
    }
}
