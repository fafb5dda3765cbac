#include "network/fingerprints.h"

#include <algorithm>

namespace {

int placeOf(std::string_view collection) {
    return int(std::ranges::find(linkedCollections, collection) - linkedCollections.begin());
}
std::string nameAt(int place) {
    return place < int(linkedCollections.size()) ? linkedCollections[size_t(place)] : "settings";
}

} // namespace

std::vector<StoredRecord> recordsOf(const Json& dataFile) {
    std::vector<StoredRecord> records;
    std::unordered_map<RecordKey, size_t> places;
    for (const char* collection : linkedCollections)
        for (const Json& row : at(dataFile, collection)) {
            if (!row.is_object()) continue;
            const RecordKey key{collection, recordId(row)};
            const auto [place, isNew] = places.emplace(key, records.size());
            if (isNew) records.push_back({key, {}});
            records[place->second].version = row;
        }
    if (const Json& settings = at(dataFile, "settings"); settings.is_object())
        records.push_back({{"settings", "settings"}, settings});
    return records;
}

Version Fingerprints::operator[](const RecordKey& key) const {
    const auto collection = collections.find(placeOf(key.col));
    if (collection == collections.end()) return {};
    const auto found = collection->second.byId.find(key.id);
    return found == collection->second.byId.end() ? Version() : found->second->second;
}

void Fingerprints::set(const RecordKey& key, Version version) {
    Collection& collection = collections[placeOf(key.col)];
    const auto found = collection.byId.find(key.id);
    if (found != collection.byId.end()) {
        if (version) {
            found->second->second = std::move(version);
            return;
        }
        collection.records.erase(found->second);
        collection.byId.erase(found);
    } else if (version)
        collection.byId[key.id] =
            collection.records.emplace(collection.records.end(), key.id, std::move(version));
}

std::vector<Fingerprints::Difference> Fingerprints::diff(const std::vector<StoredRecord>& records) {
    std::vector<Difference> differences;
    for (const auto& [key, version] : records) {
        Version before = (*this)[key];
        const bool changed = !version.sameAs(before);
        set(key, version);
        if (changed) differences.push_back({key, version, std::move(before)});
    }
    return differences;
}

std::vector<StoredRecord> Fingerprints::withDeleted(std::vector<StoredRecord> everything) const {
    std::unordered_map<RecordKey, bool> there;
    for (const auto& record : everything) there[record.key] = true;
    for (const auto& record : all())
        if (!there.contains(record.key)) everything.push_back({record.key, {}});
    std::ranges::stable_sort(everything, {}, [](const StoredRecord& r) { return placeOf(r.key.col); });
    return everything;
}

std::vector<StoredRecord> Fingerprints::all() const {
    std::vector<StoredRecord> records;
    for (const auto& [place, collection] : collections)
        for (const auto& [id, version] : collection.records)
            records.push_back({{nameAt(place), id}, version});
    return records;
}
