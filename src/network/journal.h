#pragma once

#include "network/network_files.h"
#include "network/record_change.h"

#include <unordered_map>

// The main computer's list of every change of the shop, each with its number. It is written before anybody
// hears of a change: what stands here has happened, whatever the data file says.
class Journal {
public:
    struct Entry : RecordChange {
        // Document numbers that were given with this change and those that follow it: {"numbers",
        // "counters"}.
        Json numbering;
        bool batchGoesOn = false; // the next one was written with it: both stand in the file, or neither
    };

    // With members, a file that is gone or was damaged begins anew: whoever has seen less gets a whole copy.
    static Task<std::unique_ptr<Journal>> open(NetworkFiles& files, bool hasMembers);

    void add(std::vector<RecordChange> changes, Json numbering = {});
    void dropLast(size_t count); // those that never got into the file
    Task<bool> write();          // false when the disk doesn't take what was added
    Task<> prune(Time now);
    void continueAfter(qint64 seq); // numbers up to this one were used before

    const std::vector<Entry>& all() const { return entries; }
    // No change will get a number up to this one any more.
    qint64 lastUsedSeq() const { return std::max(lastSeq(), usedSeq); }
    qint64 lastSeq() const { return entries.empty() ? 0 : entries.back().seq; }
    std::vector<RecordChange> since(qint64 seq) const;
    bool reachesBackTo(qint64 seq) const; // knows all that came after it
    const Entry* latest(const RecordKey& key) const;
    Version versionAt(const RecordKey& key, qint64 seq) const;
    bool has(const std::string& device, const RecordKey& key, Time at) const;

private:
    explicit Journal(NetworkFiles& files)
        : files(files) {}
    void put(Entry entry);
    bool read(std::string_view text); // false when more than the end is damaged
    std::string textFrom(size_t place) const;
    const std::vector<size_t>& placesOf(const RecordKey& key) const;

    NetworkFiles& files;
    std::vector<Entry> entries;
    std::unordered_map<RecordKey, std::vector<size_t>> places;
    size_t written = 0;
    bool rewrite = false; // the file isn't what it should be
    qint64 usedSeq = 0;
};
