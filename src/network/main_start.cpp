#include "network/double_booking.h"
#include "network/main_link.h"
#include "network/merge.h"
#include "util/errors.h"

#include <QDebug>

// How the main computer's journal and its data file find together again, whatever ended the program.

static constexpr char numbersFile[] = "shop_numbers.json";

Task<> MainLink::start() {
    co_await work.run([this] { return readShop(); });
}

Task<> MainLink::readShop() {
    journal = co_await Journal::open(files, !state.devices.empty());
    if (shop.dataIsLost() && journal->lastSeq())
        throw ShopFormatError(tr("The shop's data is missing on this computer. Restore a backup first."));
    // Somebody may have put back an older copy of this computer: others know numbers that are missing here,
    // and none of them may come to stand for something else.
    if (!state.devices.empty()) journal->continueAfter(Time::now().micros() / 1000);
    co_await readNumbers();
    catchUp();
    known.clear();
    for (const auto& entry : journal->all())
        if (isLinked(entry.col, entry.id)) known.set(entry.key(), entry.record);

    // What was changed while nobody kept the journal.
    const Time savedAt = shop.savedAt().value_or(Time::now());
    std::vector<RecordChange> missed;
    const auto records = shop.all();
    std::vector<Fingerprints::Difference> edits;
    co_await files.aside([&] { edits = known.diff(known.withDeleted(records)); });
    for (const auto& edit : edits) {
        const auto* latest = journal->latest(edit.key);
        missed.push_back({.col = edit.key.col,
                          .id = edit.key.id,
                          .record = edit.now,
                          .base = latest ? latest->seq : 0,
                          .at = latest ? std::max(savedAt, latest->at) : Time(),
                          .person = shop.actor(),
                          .device = state.deviceId});
    }
    journal->add(std::move(missed));
    appliedSeq = toldSeq = journal->lastSeq();
    co_await journal->write(); // else before anybody is told anything
}

Task<> MainLink::readNumbers() {
    numbers = {};
    try {
        if (const auto text = co_await files.read(numbersFile)) {
            const Json file = readJson(*text);
            for (const auto& [key, real] : file.items()) numbers.given[key] = plainText(real);
        }
    } catch (const std::exception&) {
        // The journal has those of the last month.
    }
    bool more = false;
    for (const auto& entry : journal->all()) {
        if (entry.numbering.is_null()) continue;
        for (const auto& [temporary, real] : at(entry.numbering, "numbers").items())
            more |= numbers.given.insert_or_assign(entry.device + ' ' + temporary, plainText(real)).second;
    }
    // Before the journal drops them.
    try {
        if (more) co_await files.replace(numbersFile, jsonText(Json(numbers.given)));
        co_await journal->prune(Time::now());
    } catch (const FileError& error) {
        qWarning() << "shop link:" << error.what();
    }
}

// How far the shop's lists are with the journal, and the last change that was decided on by then.
std::string MainLink::textTaken() {
    constexpr qint64 mostInOnePush = 1'000'000;
    if (isDeciding && !decidedBelow) decidedBelow = journal->lastUsedSeq() + mostInOnePush;
    return std::to_string(appliedSeq) + '-' +
           std::to_string(std::max({appliedSeq, journal->lastSeq(), decidedBelow}));
}

Task<> MainLink::afterWriting() {
    fileIsMarked = true;
    co_return;
}

// Changes that the journal has and a crash kept out of the data file.
void MainLink::catchUp() {
    const QStringList mark = QString::fromStdString(shop.companysMark()).split('-');
    fileIsMarked = mark.size() == 2;
    if (!fileIsMarked) return;
    const qint64 applied = mark[0].toLongLong(), decided = mark[1].toLongLong();
    const Time savedAt = shop.savedAt().value_or(Time());
    std::vector<StoredRecord> missing;
    std::vector<std::pair<Json, Json>> bookedTwice; // before and after
    std::unordered_map<RecordKey, bool> seen;
    for (const auto& change : journal->since(applied)) {
        const RecordKey key = change.key();
        if (!isLinked(key.col, key.id) || std::exchange(seen[key], true)) continue;
        const auto& latest = *journal->latest(key);
        const Json there = shop.record(key).json(), now = latest.record.json();
        // What was decided on later was made from all that the data file holds. Before that, somebody may
        // have changed the record while the journal was written.
        const Version before = journal->versionAt(key, applied);
        const bool isDouble = latest.seq <= decided && (there.is_null() || !same(there, now)) &&
                              isBookedTwice(key, bool(before), !there.is_null(), !now.is_null());
        if (isDouble) bookedTwice.emplace_back(before.json(), there);
        Json next = latest.seq > decided || isDouble
                        ? now
                        : mergeRecord(before.json(), key.col, {there, savedAt}, {now, latest.at});
        if (key == settingsKey) next = withCountersOf(std::move(next), there);
        missing.push_back({key, std::move(next)});
    }
    for (const auto& [before, after] : bookedTwice) {
        auto goods = goodsMoved(before, after);
        std::erase_if(goods, [&](const auto& article) { // what was decided on later is without them already
            const auto* latest = journal->latest({"items", article.first});
            return latest && latest->seq > decided;
        });
        takeBackGoods(goods, missing, shop);
    }
    if (!missing.empty()) shop.apply(missing);
    for (const auto& [before, after] : bookedTwice) logBookedTwice(after, shop);
    for (const auto& entry : journal->all()) {
        if (entry.seq <= applied) continue;
        for (const Json& counters : {countersOf(at(entry.numbering, "counters")),
                                     countersOf(entry.key() == settingsKey ? entry.record.json() : Json())})
            for (const auto& [key, value] : counters.items())
                if (value.is_number_integer()) shop.raiseCounter(key, value.get<qint64>());
    }
    journal->continueAfter(decided);
}
