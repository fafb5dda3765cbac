#include "network/member_sync.h"

#include "network/double_booking.h"
#include "network/merge.h"

#include <algorithm>

namespace {
bool isOwner(const std::string& person, const Version& settings) {
    return at(at(at(settings.json(), "staff"), person), "owner") == true;
}

// The main computer takes settings from an owner only: theirs stay theirs when somebody else has gone on
// here.
void replace(RecordChange& entry, const Version& record, Time at, const std::string& person) {
    if (entry.key() != settingsKey || entry.person == person || !isOwner(entry.person, entry.record))
        entry.person = person;
    entry.record = record;
    entry.at = at;
}

bool isOnItsWay(const RecordChange& entry) { return entry.seq == 1; }
} // namespace

void MemberSync::start() {
    known.clear();
    known.diff(shop.all());
    places.clear();
    for (auto place = state.outbox.begin(); place != state.outbox.end(); ++place)
        places[place->key()].push_back(place);
    if (shop.dataIsLost()) state.lastSeq = 0;
    for (const auto& entry : state.outbox) lastTime = std::max(lastTime, entry.at);
    storeOutbox();
}

void MemberSync::storeOutbox() {
    for (const auto& entry : state.outbox) storeMerged(entry.key(), entry.record);
    applyStored();
}

bool MemberSync::diffNow() {
    const auto found = known.diff(shop.touched());
    if (!shop.dataIsLost())
        for (const auto& edit : found) note(edit);
    if (!found.empty()) ++edits, compareWithFile();
    return !found.empty();
}

void MemberSync::note(const Fingerprints::Difference& edit) {
    const auto [first, second] = entriesOf(edit.key);
    RecordChange* last = second ? second : first;
    if (last && !isOnItsWay(*last))
        replace(*last, edit.now, freshTime(), shop.actor());
    else {
        if (!first) state.outboxBase[edit.key.text()] = edit.before;
        add({.col = edit.key.col,
             .id = edit.key.id,
             .record = edit.now,
             .base = state.lastSeq,
             .at = freshTime(),
             .person = shop.actor(),
             .device = state.deviceId});
    }
    forgetIdle(edit.key);
}

// A change that only says again what it stands on.
void MemberSync::forgetIdle(const RecordKey& key) {
    const auto [first, second] = entriesOf(key);
    if (second && second->record.sameAs(first->record))
        forget(second);
    else if (first && !second && !isOnItsWay(*first) && !held.contains(key) &&
             first->record.sameAs(state.outboxBase[key.text()])) {
        forget(first);
        state.outboxBase.erase(key.text());
    }
}

MemberSync::Entries MemberSync::entriesOf(const RecordKey& key) {
    const auto found = places.find(key);
    if (found == places.end()) return {};
    const auto& own = found->second;
    return {&*own[0], own.size() > 1 ? &*own[1] : nullptr};
}

void MemberSync::add(RecordChange entry) {
    const RecordKey key = entry.key();
    places[key].push_back(state.outbox.insert(state.outbox.end(), std::move(entry)));
}

void MemberSync::forget(const RecordChange* entry) {
    const auto own = places.find(entry->key());
    const auto place = std::ranges::find_if(own->second, [&](Place p) { return &*p == entry; });
    state.outbox.erase(*place);
    own->second.erase(place);
    if (own->second.empty()) places.erase(own);
}

// Two changes of one computer never have the same time: the main computer tells them apart by it.
Time MemberSync::freshTime() {
    return lastTime = std::max(Time::now(), lastTime + std::chrono::microseconds(1));
}

std::vector<RecordChange> MemberSync::takeUnsent(const std::unordered_set<std::string>& pushed) {
    std::vector<RecordChange> unsent;
    std::unordered_map<RecordKey, bool> seen;
    for (auto& entry : state.outbox) {
        if (std::exchange(seen[entry.key()], true) || pushed.contains(entry.changeKey())) continue;
        unsent.push_back(entry);
        unsent.back().from = state.outboxBase[entry.key().text()];
        unsent.back().seq = entry.seq; // tells `dontSend` which were marked before
        entry.seq = 1;
    }
    return unsent;
}

void MemberSync::dontSend(const std::vector<RecordChange>& changes) {
    for (const auto& change : changes) {
        const RecordKey key = change.key();
        const auto [first, second] = entriesOf(key);
        if (isOnItsWay(change) || !first) continue;
        first->seq = 0;
        if (second) {
            replace(*first, second->record, second->at, second->person);
            forget(second);
        }
        forgetIdle(key);
        if (const auto waiting = held.extract(key))
            receive(key, waiting.mapped().record, waiting.mapped().at);
    }
    applyStored();
}

void MemberSync::applyItems(const std::vector<RecordChange>& changes) {
    for (const auto& change : changes) {
        if (change.seq <= state.lastSeq) continue; // told again after a lost connection
        state.lastSeq = change.seq;
        if (isLinked(change.col, change.id)) receive(change.key(), change.record, change.at);
    }
    applyStored();
}

void MemberSync::applySnapshot(const std::vector<StoredRecord>& records, qint64 seq) {
    if (shop.dataIsLost()) storeOutbox(); // whatever became of these records meanwhile
    const bool hasSettings =
        std::ranges::any_of(records, [](const auto& r) { return r.key.col == "settings"; });
    auto everything = known.withDeleted(records);
    // What was deleted on both sides stands in neither list.
    std::unordered_map<RecordKey, bool> listed;
    for (const auto& record : everything) listed[record.key] = true;
    for (const auto& entry : state.outbox)
        if (!std::exchange(listed[entry.key()], true)) everything.push_back({entry.key(), {}});
    for (const auto& [key, version] : everything)
        if (isLinked(key.col, key.id) && (hasSettings || key.col != "settings"))
            receive(key, version, Time());
    state.lastSeq = seq;
    applyStored();
    if (shop.dataIsLost()) shop.dataHasCome();
}

void MemberSync::receive(const RecordKey& key, const Version& incoming, Time at) {
    const auto [first, second] = entriesOf(key);
    if (!first) {
        store(key, incoming);
        return;
    }
    Version& base = state.outboxBase[key.text()];
    // The main computer alone puts right what was booked twice, when it gets this side's purchase.
    if (isOnItsWay(*first) || held.contains(key) ||
        isBookedTwice(key, bool(base), bool(first->record), bool(incoming))) {
        held[key] = {incoming, at}; // the answer will contain it
        return;
    }
    const Json mine = incoming.json(), theirs = first->record.json();
    first->record = mergeRecord(base.json(), key.col, {theirs, first->at}, {mine, at});
    base = incoming;
    storeMerged(key, first->record);
    forgetIdle(key);
}

int MemberSync::ack(const std::vector<std::string>& acked, const std::vector<std::string>& rejected) {
    int refused = 0;
    for (const std::string& changeKey : acked) {
        const RecordKey key = RecordKey::of(changeKey.substr(0, changeKey.rfind('/')));
        const RecordChange* const entry = entriesOf(key).first;
        if (!entry || !isOnItsWay(*entry) || entry->changeKey() != changeKey) continue;
        const bool isRefused = std::ranges::count(rejected, changeKey);
        refused += isRefused;
        const RecordChange sent = *entry;
        forget(entry);

        Version& base = state.outboxBase[key.text()];
        Held current{base, Time()};
        if (const auto waiting = held.extract(key)) current = waiting.mapped();
        base = current.record;
        if (RecordChange* since = entriesOf(key).first) {
            if (!isRefused &&
                isBookedTwice(key, bool(sent.record), bool(since->record), bool(current.record))) {
                base = sent.record;
                held[key] = current;
                continue;
            }
            const Json theirs = since->record.json(), mine = current.record.json();
            since->record = mergeRecord(sent.record.json(), key.col, {theirs, since->at}, {mine, current.at});
            storeMerged(key, since->record);
            forgetIdle(key);
        } else {
            storeMerged(key, current.record);
            state.outboxBase.erase(key.text());
        }
    }
    applyStored();
    return refused;
}

void MemberSync::storeMerged(const RecordKey& key, const Version& version) {
    if (!known[key].sameAs(version)) store(key, version);
}

void MemberSync::store(const RecordKey& key, const Version& version) {
    if (known[key].isVery(version)) return;
    const Version kept = version ? shop.prepared(key, version) : version;
    if (version && !kept) return; // unreadable here: what was there stays
    known.set(key, kept);
    toStore.push_back({key, kept});
}

void MemberSync::applyStored() {
    if (!toStore.empty()) {
        shop.apply(std::exchange(toStore, {}));
        ++edits;
    }
    compareWithFile();
}

void MemberSync::dataFileHolds(qint64 editCount) {
    editsInFile = editCount;
    compareWithFile();
}

void MemberSync::compareWithFile() { state.dataFileIsBehind = edits != editsInFile || !held.empty(); }
