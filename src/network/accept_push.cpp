#include "network/accept_push.h"

#include "network/double_booking.h"
#include "network/merge.h"
#include "network/record_problem.h"

#include <algorithm>
#include <set>

namespace {

bool isTemporary(const std::string* number) {
    return number && AppStore::isTempNumber(QString::fromStdString(*number));
}

// The shop's settings with what everybody writes there: the check-in that they interrupted, and what they
// have chosen or seen themselves.
Json withOwnChoices(Json settings, const Json& theirs, const std::string& person) {
    const auto take = [](Json& to, const Json& from, std::initializer_list<const char*> keys) {
        for (const char* key : keys)
            if (from.contains(key))
                to[key] = from[key];
            else
                to.erase(key);
    };
    take(settings, theirs, {"checkInDraft", "gettingStartedDismissed", "printedOnce", "reportViews"});
    if (at(at(settings, "staff"), person).is_object() && at(at(theirs, "staff"), person).is_object())
        take(settings["staff"][person], theirs["staff"][person], {"todayView", "seenVersion"});
    return settings;
}

// What becomes of one record.
struct Outcome {
    const RecordChange* cause;
    RecordKey key;
    Json record;   // null: deleted
    Json previous; // what stood in the shop
    std::optional<qint64> base = {};
    bool bookedTwice = false; // stands in the journal in any case: a push that comes again must be known
};

// A place where a temporary number stands.
struct Slot {
    NumberKind kind;
    Time date;
    std::string temporary;
    Json* field;
    std::string existing; // the real number that the shop has at this place
};

class Acceptance {
public:
    Acceptance(LinkedShop& shop, const Fingerprints& known, const Journal& journal, GivenNumbers& numbers,
               Push& push)
        : shop(shop)
        , known(known)
        , journal(journal)
        , numbers(numbers)
        , push(push) {
        for (const auto& change : push.changes)
            if (change.key() == settingsKey && !mayChangeSettings.contains(change.person))
                mayChangeSettings[change.person] = shop.mayChangeSettings(change.person);
    }

    // The first and the last step take long for many changes, and don't touch the shop.
    void decide() {
        for (const auto& change : push.changes) out.ack.push_back(change.changeKey());
        std::ranges::stable_sort(push.changes, {}, &RecordChange::at);
        for (const auto& change : push.changes) merge(change);
        takeBackDoubleGoods();
        findSlots();
        findKnownNumbers();
    }
    void giveNumbers() {
        if (!byDate.empty())
            shop.edit([this] {
                for (const Slot* slot : byDate) giveNumber(*slot);
            });
        settings = shop.record(settingsKey);
    }
    void finish() {
        putNumbers();
        numberCoveredJobs();
        if (!out.numbered.empty()) renameInTexts();
        keepCounters();
        findDocumentsToSend();
        makeChanges();
        outcomes.clear(), shopRecords.clear(); // even to throw much away takes long
    }
    AcceptResult result() { return std::move(out); }

private:
    const Json& stored(const RecordKey& key) {
        const auto [place, isNew] = shopRecords.emplace(key, Json());
        if (isNew) place->second = known[key].json();
        return place->second;
    }
    void add(Outcome outcome) {
        latestOutcomes[outcome.key] = outcomes.size();
        outcomes.push_back(std::move(outcome));
    }
    Outcome* outcomeOf(const RecordKey& key) {
        const auto found = latestOutcomes.find(key);
        return found == latestOutcomes.end() ? nullptr : &outcomes[found->second];
    }

    void merge(const RecordChange& change) {
        const RecordKey key = change.key();
        if (!isLinked(key.col, key.id) || journal.has(push.device, key, change.at)) return;
        const Outcome* earlier = outcomeOf(key);
        const Json mine = earlier ? earlier->record : stored(key);
        const auto* latest = journal.latest(key);
        const Time mineAt = earlier ? earlier->cause->at : latest ? latest->at : Time();

        const Json theirs = change.record.json();
        const bool bookedTwice =
            change.from && isBookedTwice(key, bool(*change.from), bool(change.record), !mine.is_null());
        Json merged =
            bookedTwice ? mine
                        : mergeRecord(baseOf(change, earlier), key.col, {theirs, change.at}, {mine, mineAt});
        if (key.col == "settings")
            merged = merged.is_null()                      ? mine
                     : mayChangeSettings.at(change.person) ? withCountersOf(std::move(merged), mine)
                                                           : withOwnChoices(mine, merged, change.person);
        const Json& fresh = bookedTwice ? theirs : merged;
        if (!fresh.is_null() && !recordProblem(key.col, key.id, fresh).empty())
            out.rejected.push_back(change.changeKey());
        else {
            noteOtherInvoice(theirs, merged);
            add({&change, key, std::move(merged), mine, {}, bookedTwice});
        }
    }

    // Whether the articles themselves come with this push, came before or will come: their stock adds up.
    void takeBackDoubleGoods() {
        for (size_t i = 0, pushed = outcomes.size(); i < pushed; ++i) {
            if (!outcomes[i].bookedTwice || outcomes[i].key.col != "purchases") continue;
            const RecordChange& cause = *outcomes[i].cause;
            out.bookedTwice.push_back(cause.record.json());
            for (const auto& [id, pieces] : goodsMoved(cause.from->json(), out.bookedTwice.back())) {
                const RecordKey key{"items", id};
                if (!outcomeOf(key)) {
                    if (stored(key).is_null()) continue;
                    const auto* latest = journal.latest(key);
                    add({&cause, key, stored(key), stored(key), latest ? latest->seq : 0});
                }
                Outcome& article = *outcomeOf(key);
                if (article.record.is_null()) continue;
                article.record = withoutGoods(std::move(article.record), pieces);
                article.bookedTwice = true;
            }
        }
    }

    // Two computers issued a job's invoice at once: there is one, and texts that name the other mean it.
    void noteOtherInvoice(const Json& theirs, const Json& merged) {
        const std::string *own = textAt(theirs, "invoiceNumber"), *kept = textAt(merged, "invoiceNumber");
        if (isTemporary(own) && kept && !isTemporary(kept)) otherInvoices.emplace(*own, *kept);
    }

    // The version that the other computer started from. Programs that don't send it name its place in the
    // journal, and mean their own earlier change where one push has two.
    Json baseOf(const RecordChange& change, const Outcome* earlier) const {
        if (change.from) return change.from->json();
        if (earlier && earlier->cause->base == change.base) return earlier->cause->record.json();
        return change.base < 1 ? Json() : journal.versionAt(change.key(), change.base).json();
    }

    void findSlots() {
        for (Outcome& outcome : outcomes) {
            Json& record = outcome.record;
            const std::string& col = outcome.key.col;
            if (record.is_null()) continue;
            const Time at = outcome.cause->at;
            if (col == "jobs") {
                const Time date = dateIn(record, "createdAt", at);
                addSlot(outcome, NumberKind::job, "number", date);
                addSlot(outcome, NumberKind::invoice, "invoiceNumber", dateIn(record, "invoiceDate", date));
                addCreditNotes(outcome, date);
            } else if (col == "sales") {
                const Time date = dateIn(record, "at", at);
                addSlot(outcome, NumberKind::receipt, "number", date);
                addCreditNotes(outcome, date);
            } else if (col == "invoices")
                addSlot(outcome, NumberKind::invoice, "number", dateIn(record, "date", at));
            else if (col == "orders")
                addSlot(outcome, NumberKind::order, "number", dateIn(record, "createdAt", at));
        }
    }
    static Time dateIn(const Json& record, const char* key, Time otherwise) {
        return readMoment(at(record, key)).value_or(otherwise);
    }
    void addSlot(Outcome& outcome, NumberKind kind, const char* field, Time date) {
        addSlot(outcome.record, stored(outcome.key), kind, field, date);
    }
    void addSlot(Json& holder, const Json& before, NumberKind kind, const char* field, Time date) {
        const std::string* number = textAt(holder, field);
        if (!isTemporary(number)) return;
        const std::string* existing = textAt(before, field);
        slots.push_back({kind, date, *number, &holder[field],
                         existing && !isTemporary(existing) ? *existing : std::string()});
    }
    void addCreditNotes(Outcome& outcome, Time date) {
        const auto notes = outcome.record.find("creditNotes");
        if (notes == outcome.record.end() || !notes->is_array()) return;
        for (Json& note : *notes) {
            static const Json none;
            const Json* before = &none;
            for (const Json& old : at(stored(outcome.key), "creditNotes"))
                if (plainText(at(old, "id")) == plainText(at(note, "id"))) before = &old;
            addSlot(note, *before, NumberKind::creditNote, "number", dateIn(note, "date", date));
        }
    }

    void findKnownNumbers() {
        // A combined invoice has a number of its own, whatever invoice its jobs had before.
        std::set<std::string> onInvoices;
        for (const Outcome& outcome : outcomes)
            if (outcome.key.col == "invoices" && isTemporary(textAt(outcome.record, "number")))
                onInvoices.insert(*textAt(outcome.record, "number"));

        for (const Slot& slot : slots) {
            const auto given = numbers.given.find(push.device + ' ' + slot.temporary);
            if (given != numbers.given.end())
                out.numbered.emplace(slot.temporary, given->second);
            else if (!slot.existing.empty() &&
                     !(slot.kind == NumberKind::invoice && onInvoices.contains(slot.temporary)))
                out.numbered.emplace(slot.temporary, slot.existing);
        }
        for (const Slot& slot : slots)
            if (!out.numbered.contains(slot.temporary)) byDate.push_back(&slot);
        std::ranges::stable_sort(byDate, {}, [](const Slot* slot) { return slot->date; });
    }
    void giveNumber(const Slot& slot) {
        if (out.numbered.contains(slot.temporary)) return; // it stands in two places
        const std::string key = push.device + ' ' + slot.temporary;
        const auto reserved = numbers.reserved.extract(key);
        const std::string real = reserved ? reserved.mapped() : shop.takeNumber(slot.kind, slot.date);
        out.numbered[slot.temporary] = numbers.given[key] = real;
        out.fresh.push_back(slot.temporary);
    }

    void putNumbers() {
        std::unordered_map<const Json*, const Slot*> places;
        for (const Slot& slot : slots) {
            *slot.field = out.numbered[slot.temporary];
            places[slot.field] = &slot;
        }
        out.numbered.insert(otherInvoices.begin(), otherInvoices.end());

        std::vector<std::pair<Outcome*, std::string>> formerNumbers;
        for (Outcome& outcome : outcomes) {
            if (outcome.key.col != "jobs" && outcome.key.col != "sales") continue;
            const auto own = places.find(&at(outcome.record, "number"));
            const std::string* former = textAt(outcome.record, "formerNumber");
            if (own != places.end() && (!former || former->empty()))
                formerNumbers.emplace_back(&outcome, own->second->temporary);
        }
        // Only now: a new key moves the others, to which the slots point.
        for (const auto& [outcome, former] : formerNumbers) outcome->record["formerNumber"] = former;
    }

    // A job that a combined invoice covers carries its number, also when the job itself wasn't pushed.
    void numberCoveredJobs() {
        for (size_t i = 0, pushed = outcomes.size(); i < pushed; ++i) {
            if (outcomes[i].key.col != "invoices" || !at(outcomes[i].record, "jobIds").is_array()) continue;
            const std::string number = plainText(at(outcomes[i].record, "number"));
            for (const Json& id : Json(at(outcomes[i].record, "jobIds"))) {
                const RecordKey key{"jobs", plainText(id)};
                const Json& job = stored(key);
                const std::string* old = textAt(job, "invoiceNumber");
                if (outcomeOf(key) || !old) continue;
                const auto real = out.numbered.find(*old);
                if (real == out.numbered.end() || real->second != number) continue;
                const auto* latest = journal.latest(key);
                Json changed = job;
                changed["invoiceNumber"] = number;
                add({outcomes[i].cause, key, std::move(changed), job, latest ? latest->seq : 0});
            }
        }
    }

    void renameInTexts() {
        for (size_t i = 0, count = outcomes.size(); i < count; ++i) {
            Json& record = outcomes[i].record;
            const std::string col = outcomes[i].key.col;
            if (record.is_null()) continue;
            if (col == "jobs" || col == "sales") {
                renameIn(record, "notes", "text");
                renameIn(record, "payments", "note");
                renameIn(record, "creditNotes", "originalNumber");
            } else if (col == "activity" && rename(record, "text")) {
                // Its id is a digest of what it says.
                const RecordKey old = outcomes[i].key;
                outcomes[i].key.id = recordId(record);
                latestOutcomes[outcomes[i].key] = i;
                add({outcomes[i].cause, old, Json(), stored(old)});
            }
        }
    }
    void renameIn(Json& record, const char* list, const char* field) const {
        const auto rows = record.find(list);
        if (rows == record.end() || !rows->is_array()) return;
        for (Json& row : *rows) rename(row, field);
    }
    bool rename(Json& holder, const char* field) const {
        const std::string* text = textAt(holder, field);
        if (!text) return false;
        std::string renamed = withRealNumbers(*text);
        if (renamed == *text) return false;
        holder[field] = std::move(renamed);
        return true;
    }
    // Whole words only: T-AB12-1 doesn't stand in T-AB12-12.
    std::string withRealNumbers(const std::string& text) const {
        const auto isLetter = [&](size_t i) {
            return i < text.size() && std::isalnum(static_cast<unsigned char>(text[i])) && text[i] > 0;
        };
        std::string renamed;
        for (size_t i = 0; i < text.size();) {
            const std::string* real = nullptr;
            size_t length = 0;
            if (text[i] == 'T' && text[i + 1] == '-' && (i == 0 || (!isLetter(i - 1) && text[i - 1] != '-')))
                for (const auto& [temporary, number] : out.numbered)
                    if (temporary.size() > length && text.compare(i, temporary.size(), temporary) == 0 &&
                        !isLetter(i + temporary.size()))
                        real = &number, length = temporary.size();
            if (real)
                renamed += *real, i += length;
            else
                renamed += text[i++];
        }
        return renamed;
    }

    void keepCounters() {
        for (Outcome& outcome : outcomes)
            if (outcome.key.col == "settings" && !outcome.record.is_null())
                outcome.record = withCountersOf(std::move(outcome.record), settings.json());
    }

    void findDocumentsToSend() {
        std::set<std::string> fresh;
        for (const std::string& temporary : out.fresh) fresh.insert(out.numbered[temporary]);
        for (const Outcome& outcome : outcomes) {
            const char* field = outcome.key.col == "jobs"    ? "invoiceNumber"
                                : outcome.key.col == "sales" ? "number"
                                                             : nullptr;
            const std::string* number = field ? textAt(outcome.record, field) : nullptr;
            if (number && fresh.contains(*number) && canBeReached(at(outcome.record, "customerId")) &&
                !std::ranges::count(out.toSend, *number))
                out.toSend.push_back(*number);
        }
    }
    bool canBeReached(const Json& customerId) {
        if (customerId.is_null()) return false;
        const RecordKey key{"customers", plainText(customerId)};
        const Outcome* pushed = outcomeOf(key);
        const Json& customer = pushed ? pushed->record : stored(key);
        return std::ranges::any_of(std::array{"email", "phone"}, [&](const char* field) {
            const std::string* text = textAt(customer, field);
            return text && !QString::fromStdString(*text).trimmed().isEmpty();
        });
    }

    void makeChanges() {
        for (const Outcome& outcome : outcomes) {
            const RecordChange& cause = *outcome.cause;
            if (!outcome.bookedTwice && same(outcome.record, outcome.previous) &&
                outcome.key == cause.key() && same(outcome.record, cause.record.json()))
                continue;
            out.changes.push_back({.col = outcome.key.col,
                                   .id = outcome.key.id,
                                   .record = outcome.record,
                                   .base = outcome.base.value_or(cause.base),
                                   .at = cause.at,
                                   .person = cause.person,
                                   .device = push.device});
            // The shop's lists take it as it is then.
            Version& record = out.changes.back().record;
            if (const Version kept = record ? shop.prepared(outcome.key, record) : Version();
                kept.sameAs(record))
                record = kept;
        }
    }

    LinkedShop& shop;
    const Fingerprints& known;
    const Journal& journal;
    GivenNumbers& numbers;
    Push& push;
    AcceptResult out;
    std::map<std::string, bool> mayChangeSettings;
    Version settings; // with the numbers given
    std::vector<Outcome> outcomes;
    std::unordered_map<RecordKey, size_t> latestOutcomes;
    std::vector<Slot> slots;
    std::vector<const Slot*> byDate;                  // those whose number has yet to be given
    std::map<std::string, std::string> otherInvoices; // temporary numbers that weren't needed
    std::unordered_map<RecordKey, Json> shopRecords;
};

} // namespace

Task<AcceptResult> acceptPush(LinkedShop& shop, const Fingerprints& known, const Journal& journal,
                              GivenNumbers& numbers, Push push, NetworkFiles& files) {
    Acceptance acceptance(shop, known, journal, numbers, push);
    co_await files.aside([&] { acceptance.decide(); });
    acceptance.giveNumbers();
    co_await files.aside([&] { acceptance.finish(); });
    co_return acceptance.result();
}

bool isCounterKey(std::string_view key) { return key.starts_with("next") && key.ends_with("Number"); }

Json countersOf(const Json& settings) {
    Json counters = Json::object();
    if (settings.is_object())
        for (const auto& [key, value] : settings.items())
            if (isCounterKey(key)) counters[key] = value;
    return counters;
}

Json withCountersOf(Json settings, const Json& counters) {
    Json kept = Json::object();
    for (auto& [key, value] : settings.items())
        if (!isCounterKey(key) || counters.contains(key)) kept[key] = std::move(value);
    if (counters.is_object())
        for (const auto& [key, value] : counters.items())
            if (isCounterKey(key)) kept[key] = value;
    return kept;
}
