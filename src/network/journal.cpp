#include "network/journal.h"

#include "util/errors.h"

#include <algorithm>

namespace {

constexpr char fileName[] = "shop_journal.jsonl";
constexpr auto keptFor = std::chrono::hours(30 * 24);
const RecordKey beginning{"journal", "began"};

std::string lineOf(const Journal::Entry& entry) {
    std::string line = entry.text();
    line.pop_back();
    if (!entry.numbering.is_null()) line += R"(,"numbering":)" + jsonText(entry.numbering);
    if (entry.batchGoesOn) line += R"(,"more":true)";
    return line + "}\n";
}

// The records stay the texts that they are: a journal is as long as the shop.
Journal::Entry readLine(std::string_view line) {
    std::string rest = "{";
    std::string_view record;
    for (const auto& [key, value] : membersOf(line)) {
        if (key == "json" && value.starts_with('{')) {
            record = value;
            continue;
        }
        if (rest.size() > 1) rest += ',';
        rest += jsonText(key) + ':' + std::string(value);
    }
    const Json object = readJson(rest + '}');
    Journal::Entry entry{RecordChange::read(object), at(object, "numbering"), at(object, "more") == true};
    if (record.empty()) return entry;
    JsonText().parse(record); // throws when it is damaged
    entry.record = Version::fromText(std::string(record));
    return entry;
}

} // namespace

Task<std::unique_ptr<Journal>> Journal::open(NetworkFiles& files, bool hasMembers) {
    std::unique_ptr<Journal> journal(new Journal(files));
    const auto text = co_await files.read(fileName);
    bool whole = !hasMembers;
    if (text) co_await files.aside([&] { whole = journal->read(*text); });
    if (!whole && hasMembers) {
        const Time now = Time::now();
        journal->continueAfter(now.micros() / 1000 - 1);
        journal->add({{.col = beginning.col, .id = beginning.id, .at = now}});
    }
    co_await journal->write(); // else before anybody is told anything
    co_return journal;
}

bool Journal::read(std::string_view text) {
    bool whole = true, lastBad = false;
    while (!text.empty()) {
        const size_t end = text.find('\n');
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
        if (end == text.npos) rewrite = true;
        if (line.find_first_not_of(" \t\r") == line.npos) continue;
        if (lastBad) whole = false;
        lastBad = false;
        try {
            Entry entry = readLine(line);
            if (entry.seq <= lastSeq()) throw UnreadableData("out of order");
            put(std::move(entry));
        } catch (const UnreadableData&) {
            lastBad = rewrite = true;
        }
    }
    // Of changes that were written together, a crash may have left the first ones only.
    size_t halfWritten = 0;
    while (halfWritten < entries.size() && entries[entries.size() - 1 - halfWritten].batchGoesOn)
        ++halfWritten;
    if (halfWritten) dropLast(halfWritten), rewrite = true;
    written = entries.size();
    return whole;
}

void Journal::put(Entry entry) {
    places[entry.key()].push_back(entries.size());
    entries.push_back(std::move(entry));
}

void Journal::add(std::vector<RecordChange> changes, Json numbering) {
    for (auto& change : changes) {
        change.seq = lastUsedSeq() + 1;
        change.from.reset();
        put({std::move(change), std::exchange(numbering, Json()), &change != &changes.back()});
    }
}

void Journal::dropLast(size_t count) {
    if (count) continueAfter(lastSeq()); // no number ever stands for two things
    for (; count; --count) {
        auto& own = places[entries.back().key()];
        own.pop_back();
        if (own.empty()) places.erase(entries.back().key());
        entries.pop_back();
    }
    written = std::min(written, entries.size());
}

void Journal::continueAfter(qint64 seq) { usedSeq = std::max(usedSeq, seq); }

Task<bool> Journal::write() {
    const size_t count = entries.size();
    if (!rewrite && written == count) co_return true;
    if (!rewrite) {
        try {
            std::string text;
            co_await files.aside([&] { text = textFrom(written); });
            co_await files.append(fileName, std::move(text));
            written = count;
            co_return true;
        } catch (const FileError&) {
            rewrite = true; // a part of it may stand there
        }
    }
    try {
        std::string text;
        co_await files.aside([&] { text = textFrom(0); });
        co_await files.replace(fileName, std::move(text));
    } catch (const FileError&) {
        co_return false;
    }
    rewrite = false;
    written = count;
    co_return true;
}

std::string Journal::textFrom(size_t place) const {
    std::string text;
    for (; place < entries.size(); ++place) text += lineOf(entries[place]);
    return text;
}

// A version stays as long as somebody who was away may have changed it: 30 days from the next one.
Task<> Journal::prune(Time now) {
    std::vector<Entry> kept;
    for (size_t i = 0; i < entries.size(); ++i) {
        const auto& own = placesOf(entries[i].key());
        const auto next = std::ranges::upper_bound(own, i);
        if (next == own.end() || entries[*next].at >= now - keptFor) kept.push_back(entries[i]);
    }
    if (kept.size() == entries.size()) co_return;
    entries.clear();
    places.clear();
    for (auto& entry : kept) put(std::move(entry));
    rewrite = true;
    co_await write();
}

std::vector<RecordChange> Journal::since(qint64 seq) const {
    const auto first = std::ranges::upper_bound(entries, seq, {}, &Entry::seq);
    return {first, entries.end()};
}

bool Journal::reachesBackTo(qint64 seq) const {
    if (seq <= 0 || seq > lastSeq()) return false;
    if (seq != entries.front().seq - 1 && !std::ranges::binary_search(entries, seq, {}, &Entry::seq))
        return false;
    const Entry* began = latest(beginning);
    return !began || seq >= began->seq;
}

const std::vector<size_t>& Journal::placesOf(const RecordKey& key) const {
    static const std::vector<size_t> none;
    const auto found = places.find(key);
    return found == places.end() ? none : found->second;
}

const Journal::Entry* Journal::latest(const RecordKey& key) const {
    const auto& own = placesOf(key);
    return own.empty() ? nullptr : &entries[own.back()];
}

Version Journal::versionAt(const RecordKey& key, qint64 seq) const {
    const auto& own = placesOf(key);
    const auto next =
        std::ranges::upper_bound(own, seq, {}, [&](size_t place) { return entries[place].seq; });
    return next == own.begin() ? Version() : entries[*std::prev(next)].record;
}

bool Journal::has(const std::string& device, const RecordKey& key, Time at) const {
    return std::ranges::any_of(placesOf(key), [&](size_t place) {
        return entries[place].at == at && entries[place].device == device;
    });
}
