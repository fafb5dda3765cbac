#include "network/main_link.h"

#include "network/double_booking.h"
#include "network/main_session.h"
#include "network/merge.h"
#include "util/errors.h"

#include <QDebug>
#include <algorithm>

// So many can be compared at once without anybody noticing.
static constexpr size_t fewRecords = 50;

MainLink::MainLink(LinkedShop& shop, NetworkFiles& files, LinkState& state, LinkStateFile& stateFile)
    : shop(shop)
    , files(files)
    , state(state)
    , stateFile(stateFile) {}

MainLink::~MainLink() { endAll(); }

Task<> MainLink::stop() {
    co_await shopChanged();
    endAll();
    co_await saveState();
}

// --- Changes of this computer ---

Task<> MainLink::shopChanged() {
    co_await work.run([this] { return passOn(); });
}

Task<> MainLink::passOn() {
    if (shop.readOnly()) co_return;
    co_await journalLocalEdits();
    if (co_await written()) co_await tellAll();
}

// Many, such as those of a restore, are compared where it holds up nobody. What was changed meanwhile is
// journaled with them, in one go: a data file written by then holds nothing that the journal lacks.
Task<> MainLink::journalLocalEdits() {
    decided(); // also when that failed
    std::vector<Fingerprints::Difference> found;
    auto touched = shop.touched();
    const auto compare = [&] { std::ranges::move(known.diff(touched), std::back_inserter(found)); };
    for (; touched.size() > fewRecords; touched = shop.touched()) co_await files.aside(compare);
    compare();
    std::vector<RecordChange> edits;
    for (const auto& edit : found) {
        const auto* latest = journal->latest(edit.key);
        edits.push_back({.col = edit.key.col,
                         .id = edit.key.id,
                         .record = edit.now,
                         .base = latest ? latest->seq : 0,
                         .at = freshTime(),
                         .person = shop.actor(),
                         .device = state.deviceId});
    }
    journal->add(std::move(edits));
    appliedSeq = journal->lastSeq();
}

void MainLink::decided() {
    isDeciding = false;
    journal->continueAfter(std::exchange(decidedBelow, 0));
}

Time MainLink::freshTime() {
    return lastTime = std::max(Time::now(), lastTime + std::chrono::microseconds(1));
}

// Nothing leaves this computer before it stands in the journal's file.
Task<bool> MainLink::written() {
    const bool done = co_await journal->write();
    if (!done) {
        for (const auto& session : std::vector(sessions)) session->refuse("mainBlocked");
        toldSeq = journal->lastSeq(); // whoever comes back asks for the rest
    }
    co_return done;
}

// --- Other computers ---

std::shared_ptr<MainSession> MainLink::connect(std::shared_ptr<Wire> wire) {
    const auto session = std::make_shared<MainSession>(*this, std::move(wire));
    std::erase_if(everybody, [](const auto& earlier) { return earlier.expired(); });
    everybody.push_back(session);
    return session;
}

static std::string snapshotText(const std::vector<StoredRecord>& everything) {
    std::string text = "{", collection;
    for (const auto& [key, version] : everything) {
        if (key.col != collection) {
            text += collection.empty() ? "" : "},";
            text += jsonText(key.col) + ":{";
            collection = key.col;
        } else
            text += ',';
        text += jsonText(key.id) + ':' + version.text();
    }
    return text + (collection.empty() ? "}" : "}}");
}

Task<> MainLink::welcome(Session session, qint64 lastSeq) {
    if (!session->line->isOpen()) co_return;
    if (!session->device()) {
        session->refuse("removed");
        co_return;
    }
    if (shop.readOnly()) {
        session->refuse("mainBlocked");
        co_return;
    }
    co_await journalLocalEdits();
    if (!co_await written() || (!fileIsMarked && !co_await shop.save())) {
        session->refuse("mainBlocked");
        co_return;
    }
    co_await tellAll();
    if (!session->device() || !session->line->isOpen()) co_return;

    Frame frame("welcome");
    frame.with("proto", 2);
    if (!session->nonce.is_null()) frame.with("nonce", session->nonce);
    frame.with("now", Time::now().micros() / 1000)
        .with("seq", journal->lastSeq())
        .with("fingerprint", fingerprint(LinkKeys::fromJson(state.keys).publicKey).toStdString())
        .with("mainName", state.mainName)
        .with("toSend", state.toSend);
    // Much is written and sealed where it holds up nobody. A whole shop is made of what the journal has, not
    // of what the shop shows: that may still be lost in a crash.
    std::string message;
    co_await files.aside([&, place = session->line->keepPlace()] {
        if (journal->reachesBackTo(lastSeq))
            frame.withText("changes", textOf(journal->since(lastSeq)));
        else
            frame.withText("snapshot", snapshotText(known.all()));
        message = session->line->sealed(std::move(frame), place);
    });
    if (!session->line->isOpen()) co_return;
    if (!session->device()) {
        session->refuse("removed");
        co_return;
    }
    session->line->sendSealed(std::move(message));
    sessions.push_back(session);
    session->device()->lastSeen = Time::now();
    changes.notify();
    co_await saveState();
}

Task<> MainLink::push(Session session, std::vector<RecordChange> pushed) {
    if (!session->line->isOpen()) co_return;
    if (shop.readOnly()) {
        session->refuse("mainBlocked");
        co_return;
    }
    co_await journalLocalEdits();
    const std::string deviceId = session->deviceId;
    isDeciding = true;
    const AcceptResult result =
        co_await acceptPush(shop, known, *journal, numbers, {std::move(pushed), deviceId}, files);
    Json numbering;
    if (!result.fresh.empty()) {
        Json given = Json::object();
        for (const auto& temporary : result.fresh) given[temporary] = result.numbered.at(temporary);
        numbering = {{"numbers", given}, {"counters", countersOf(shop.record(settingsKey).json())}};
    }
    journal->add(result.changes, std::move(numbering));
    decided();
    if (shop.readOnly() || !co_await written()) {
        // The same push comes again, and gets the same numbers.
        journal->dropLast(result.changes.size());
        toldSeq = journal->lastSeq();
        reserve(result, deviceId);
        session->refuse("mainBlocked");
        co_return;
    }
    shop.edit([&] {
        apply(result.changes);
        for (const auto& temporary : result.fresh)
            shop.log(tr("{temp} numbered {number}",
                        {{"temp", QString::fromStdString(temporary)},
                         {"number", QString::fromStdString(result.numbered.at(temporary))}}));
        for (const Json& purchase : result.bookedTwice) logBookedTwice(purchase, shop);
    });
    if (!result.rejected.empty()) {
        const DeviceEntry* device = session->device();
        shop.log(trn(int(result.rejected.size()), "A change from {name} could not be read and was skipped",
                     "{n} changes from {name} could not be read and were skipped",
                     {{"name", QString::fromStdString(device ? device->name : "")}}));
    }
    co_await tellAll(session, result.ack, result.rejected);
    if (!result.numbered.empty()) session->line->send(Frame("numbered").with("map", result.numbered));
    const size_t before = state.toSend.size();
    for (const auto& number : result.toSend)
        if (!std::ranges::count(state.toSend, number)) state.toSend.push_back(number);
    if (state.toSend.size() != before) {
        tellToSend();
        co_await saveState();
    }
    co_await passOn();
}

void MainLink::reserve(const AcceptResult& refused, const std::string& deviceId) {
    for (const auto& temporary : refused.fresh)
        numbers.reserved.insert(numbers.given.extract(deviceId + ' ' + temporary));
}

// Somebody may have changed a record here while the journal was written.
void MainLink::apply(const std::vector<RecordChange>& accepted) {
    std::vector<StoredRecord> records;
    std::unordered_map<RecordKey, Version> last;
    std::vector<RecordKey> order;
    std::vector<std::pair<Json, Json>> bookedTwice; // before and after
    for (const auto& change : accepted) {
        const RecordKey key = change.key();
        if (!last.contains(key)) order.push_back(key);
        last[key] = change.record;
    }
    const std::vector<Version> present = shop.versions(order);
    for (size_t i = 0; i < order.size(); ++i) {
        const RecordKey& key = order[i];
        const Version before = known[key], &now = present[i], &next = last[key];
        known.set(key, next);
        if (now.sameAs(before)) {
            records.push_back({key, next});
            continue;
        }
        const Json there = now.json(), mine = next.json();
        if (isBookedTwice(key, bool(before), bool(now), bool(next))) {
            records.push_back({key, next});
            bookedTwice.emplace_back(before.json(), there);
            continue;
        }
        Json merged = mergeRecord(before.json(), key.col, {there, Time::now()}, {mine, Time()});
        if (key == settingsKey) merged = withCountersOf(std::move(merged), there);
        records.push_back({key, std::move(merged)});
    }
    for (const auto& [before, after] : bookedTwice) takeBackGoods(goodsMoved(before, after), records, shop);
    if (!records.empty()) shop.apply(records);
    appliedSeq = journal->lastSeq();
    for (const auto& [before, after] : bookedTwice) logBookedTwice(after, shop);
}

Task<> MainLink::tellAll(Session sender, Texts ack, Texts rejected) {
    const qint64 from = std::exchange(toldSeq, journal->lastSeq());
    struct Message {
        Session to;
        SealedLine::Place place;
        std::string text;
    };
    std::vector<Message> messages;
    for (const auto& session : sessions)
        if (session == sender || from < toldSeq)
            messages.push_back({session, session->line->keepPlace(), {}});
    if (messages.empty()) co_return;
    const auto seal = [&] {
        const std::string items = textOf(journal->since(from));
        for (auto& [to, place, text] : messages) {
            Frame frame("changes");
            frame.withText("items", items);
            if (to == sender) frame.with("ack", ack);
            if (to == sender && !rejected.empty()) frame.with("rejected", rejected);
            text = to->line->sealed(std::move(frame), place);
        }
    };
    co_await files.aside(seal);
    for (auto& [to, place, text] : messages) to->line->sendSealed(std::move(text));
}

// --- Documents that customers still have to get ---

Task<> MainLink::markSent(std::vector<std::string> numbers) {
    co_await work.run([this, numbers] { return sent(numbers); });
}

Task<> MainLink::sent(std::vector<std::string> numbers) {
    const size_t removed =
        std::erase_if(state.toSend, [&](const auto& n) { return std::ranges::count(numbers, n); });
    if (!removed) co_return;
    tellToSend();
    co_await saveState();
}

void MainLink::tellToSend() {
    for (const auto& session : std::vector(sessions))
        session->line->send(Frame("toSend").with("numbers", state.toSend));
    changes.notify();
}

// --- Computers come and go ---

Task<> MainLink::remove(std::string deviceId) {
    const auto device = state.devices.find(deviceId);
    if (device == state.devices.end()) co_return;
    const std::string name = device->second.name;
    state.removedKeys[deviceId] = device->second.key;
    state.devices.erase(device);
    // At once, whatever becomes of the file.
    for (const auto& session : std::vector(sessions))
        if (session->deviceId == deviceId) session->refuse("removed");
    co_await stateFile.save();
    shop.log(tr("{name} was removed from the shop", {{"name", QString::fromStdString(name)}}));
}

Task<> MainLink::saveState() {
    try {
        co_await stateFile.save();
    } catch (const FileError& error) {
        qWarning() << "shop link:" << error.what();
    }
}

void MainLink::endAll() {
    for (const auto& one : std::exchange(everybody, {}))
        if (const auto session = one.lock()) session->close();
}

void MainLink::forget(MainSession* session) {
    if (!std::erase_if(sessions, [&](const Session& s) { return s.get() == session; })) return;
    const auto device = state.devices.find(session->deviceId);
    if (device != state.devices.end()) device->second.lastSeen = Time::now();
    changes.notify();
}
