#pragma once

#include "network/json.h"
#include "util/time.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>

// The lists that the shop's computers share, in their fixed order. Beside them travels the one record
// "settings" of the collection "settings".
inline constexpr std::array linkedCollections{
    "customers",  "devices",   "jobs",        "items",        "sales",       "cashUps",
    "purchases",  "invoices",  "activity",    "manuals",      "orders",      "timeEntries",
    "todayNotes", "giftCards", "usedDevices", "appointments", "selfCheckIns"};
bool isLinked(std::string_view collection, std::string_view id);

struct RecordKey {
    std::string col, id;
    bool operator==(const RecordKey&) const = default;
    std::string text() const { return col + '/' + id; }
    static RecordKey of(std::string_view text); // the other way round
};
inline const RecordKey settingsKey{"settings", "settings"};
template <> struct std::hash<RecordKey> {
    size_t operator()(const RecordKey& key) const noexcept {
        return std::hash<std::string>()(key.col) * 31 + std::hash<std::string>()(key.id);
    }
};

// One version of a record; none where the record doesn't exist. It never changes. One that comes from the
// shop's own lists holds that record and is written as JSON only when somebody asks.
class Version {
public:
    using Write = std::string (*)(const void*);

    Version() = default;
    Version(const Json& record); // null: none
    Version(std::shared_ptr<const void> record, Write write)
        : record(std::move(record))
        , write(write) {}
    static Version fromText(std::string text);
    // The record itself, when this version was made with the same `write`.
    std::shared_ptr<const void> recordWrittenBy(Write how) const { return write == how ? record : nullptr; }

    explicit operator bool() const { return record != nullptr; }
    std::string text() const { return record ? write(record.get()) : "null"; }
    Json json() const { return record ? readJson(text()) : Json(); }
    bool sameAs(const Version& other) const;
    bool isVery(const Version& other) const { return record == other.record; } // the same one, at no cost

private:
    std::shared_ptr<const void> record;
    Write write = nullptr;
};

// The id by which the shop's computers know a record: its own, else a digest of all that it says.
std::string recordId(const Json& record);

// A date and time of the calendar; none when it can't be read.
std::optional<Time> readMoment(const Json& text);
std::string writtenMoment(Time at); // in UTC, with a Z

// One change of one record.
struct RecordChange {
    std::string col, id;
    Version record;  // none: deleted
    qint64 base = 0; // the journal's number that it was made on; 0: none known
    Time at;
    std::string person;               // who made it
    std::string device;               // the computer that it comes from
    qint64 seq = 0;                   // its number in the main computer's journal; 0 until it stands there
    std::optional<Version> from = {}; // only while it is pushed: the version that it was made on

    RecordKey key() const { return {col, id}; }
    // Names a pushed change in the main computer's answer.
    std::string changeKey() const { return col + '/' + id + '/' + std::to_string(at.micros()); }

    std::string text() const;
    static RecordChange read(const Json& object); // throws UnreadableData
};
std::string textOf(const std::vector<RecordChange>& changes); // a JSON list
// Those of a list that are objects. Throws UnreadableData.
std::vector<RecordChange> readChanges(const Json& list);
