#pragma once

#include "network/record_change.h"

#include <list>
#include <map>
#include <unordered_map>

struct StoredRecord {
    RecordKey key;
    Version version; // none: it is there no longer
};

// All records of a data file that travel, in the file's order. Rows that are no objects are skipped; of two
// with one id the last stands, at the first one's place.
std::vector<StoredRecord> recordsOf(const Json& dataFile);

// The last version of each record that somebody knows of, from which follows what changed since.
class Fingerprints {
public:
    Fingerprints() = default;
    Fingerprints(const Fingerprints&) = delete;

    struct Difference {
        RecordKey key;
        Version now, before;
    };

    Version operator[](const RecordKey& key) const;
    void set(const RecordKey& key, Version version);
    void clear() { collections.clear(); }

    // What of these records is new here; from then on it is known.
    std::vector<Difference> diff(const std::vector<StoredRecord>& records);
    // The same list, with those known here that it lacks.
    std::vector<StoredRecord> withDeleted(std::vector<StoredRecord> everything) const;

    std::vector<StoredRecord> all() const;

private:
    using InOrder = std::list<std::pair<std::string, Version>>;
    struct Collection {
        InOrder records;
        std::unordered_map<std::string, InOrder::iterator> byId;
    };
    std::map<int, Collection> collections; // by their place in the fixed order
};
