#pragma once

#include "network/link_state.h"
#include "network/linked_shop.h"

#include <unordered_set>

// On every computer but the main one: what was changed here and isn't yet in the main computer's journal, and
// how that and the changes of others come together. Nothing here waits.
//
// A record has at most two changes in the outbox. The first may be on its way and then stays as it is until
// the answer; the second holds all that was done since.
class MemberSync {
public:
    MemberSync(LinkedShop& shop, LinkState& state)
        : shop(shop)
        , state(state) {}

    void start(); // the shop was just read
    // Notes what was changed here; true when there was something. While the shop's data has yet to come, only
    // what waits in the outbox from before is the shop's.
    bool diffNow();

    // Changes that may go out now, each marked as being on its way. The state has to be saved before they
    // leave.
    std::vector<RecordChange> takeUnsent(const std::unordered_set<std::string>& pushed);
    void dontSend(const std::vector<RecordChange>& changes); // the state couldn't be saved

    // What this computer has of a record. A version that says the same is best replaced by it before it is
    // taken in: that comparison may take place anywhere, and what follows is quick.
    Version here(const RecordKey& key) const { return known[key]; }

    // What the main computer says. `diffNow` goes before, with no wait between.
    void applyItems(const std::vector<RecordChange>& changes);
    void applySnapshot(const std::vector<StoredRecord>& records, qint64 seq);
    int ack(const std::vector<std::string>& acked, const std::vector<std::string>& rejected);

    qint64 editCount() const { return edits; } // how often the shop's data changed
    void dataFileHolds(qint64 editCount);      // the data file was written when there were so many

private:
    struct Held {
        Version record;
        Time at;
    };
    struct Entries {
        RecordChange *first = nullptr, *second = nullptr;
    };
    using Place = std::list<RecordChange>::iterator;
    Entries entriesOf(const RecordKey& key);
    void add(RecordChange entry);
    void forget(const RecordChange* entry);
    void forgetIdle(const RecordKey& key);
    void note(const Fingerprints::Difference& edit);
    void receive(const RecordKey& key, const Version& incoming, Time at);
    void store(const RecordKey& key, const Version& version);
    void storeMerged(const RecordKey& key, const Version& version);
    void storeOutbox();
    void applyStored();
    void compareWithFile();
    Time freshTime();

    LinkedShop& shop;
    LinkState& state;
    std::unordered_map<RecordKey, std::vector<Place>> places; // in the outbox
    Fingerprints known;                                       // what the shop's lists hold
    std::unordered_map<RecordKey, Held> held; // newest versions of records that are on their way
    std::vector<StoredRecord> toStore;
    qint64 edits = 0, editsInFile = 0;
    Time lastTime;
};
