#include "network/main_link.h"

#include "network/merge.h"

#include <QDebug>
#include <algorithm>

namespace {

constexpr char numbersFile[] = "shop_numbers.json";
constexpr qint64 clockTolerance = 300'000; // milliseconds
// Of somebody who isn't known yet, no more than this is kept.
constexpr size_t strangersLimit = 64 * 1024;
const RecordKey settingsKey{"settings", "settings"};

qint64 milliseconds(Time time) { return time.micros() / 1000; }

Json counterValues(const Json& settings) {
    Json counters = Json::object();
    if (settings.is_object())
        for (const auto& [key, value] : settings.items())
            if (isCounterKey(key)) counters[key] = value;
    return counters;
}

} // namespace

MainLink::MainLink(LinkedShop& shop, NetworkFiles& files, LinkState& state, LinkStateFile& stateFile)
    : shop(shop)
    , files(files)
    , state(state)
    , stateFile(stateFile) {}

MainLink::~MainLink() { endAll(); }

// --- Start and stop ---

Task<> MainLink::start() {
    co_await work.run([this] { return readShop(); });
}

Task<> MainLink::readShop() {
    journal = co_await Journal::open(files, !state.devices.empty());
    if (shop.dataIsLost() && journal->lastSeq())
        throw ShopFormatError(tr("The shop's data is missing on this computer. Restore a backup first."));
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
    return std::to_string(appliedSeq) + '-' + std::to_string(std::max(appliedSeq, journal->lastSeq()));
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
    std::unordered_map<RecordKey, bool> seen;
    for (const auto& change : journal->since(applied)) {
        const RecordKey key = change.key();
        if (!isLinked(key.col, key.id) || std::exchange(seen[key], true)) continue;
        const auto& latest = *journal->latest(key);
        const Json there = shop.record(key).json(), now = latest.record.json();
        // What was decided on later was made from all that the data file holds. Before that, somebody may
        // have changed the record while the journal was written.
        Json next = latest.seq > decided ? now
                                         : mergeRecord(journal->versionAt(key, applied).json(), key.col,
                                                       {there, savedAt}, {now, latest.at});
        if (key == settingsKey) next = withCountersOf(std::move(next), there);
        missing.push_back({key, std::move(next)});
    }
    if (!missing.empty()) shop.apply(missing);
    for (const auto& entry : journal->all()) {
        if (entry.seq <= applied) continue;
        for (const Json& counters :
             {counterValues(at(entry.numbering, "counters")),
              counterValues(entry.key() == settingsKey ? entry.record.json() : Json())})
            for (const auto& [key, value] : counters.items())
                if (value.is_number_integer()) shop.raiseCounter(key, value.get<qint64>());
    }
    journal->continueAfter(decided);
}

Task<> MainLink::stop() {
    co_await shopChanged();
    endAll();
}

// --- Changes of this computer ---

Task<> MainLink::shopChanged() {
    co_await work.run([this] { return passOn(); });
}

Task<> MainLink::passOn() {
    if (shop.readOnly()) co_return;
    journalLocalEdits();
    if (co_await written()) tellAll();
}

void MainLink::journalLocalEdits() {
    std::vector<RecordChange> edits;
    for (const auto& edit : known.diff(shop.touched())) {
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
    journalLocalEdits();
    if (!co_await written() || (!fileIsMarked && !co_await shop.save())) {
        session->refuse("mainBlocked");
        co_return;
    }
    tellAll();
    if (!session->device() || !session->line->isOpen()) co_return;

    Frame frame("welcome");
    frame.with("proto", 2);
    if (!session->nonce.is_null()) frame.with("nonce", session->nonce);
    frame.with("now", milliseconds(Time::now()))
        .with("seq", journal->lastSeq())
        .with("fingerprint", fingerprint(LinkKeys::fromJson(state.keys).publicKey).toStdString())
        .with("mainName", state.mainName)
        .with("toSend", state.toSend);
    if (journal->reachesBackTo(lastSeq))
        frame.withText("changes", textOf(journal->since(lastSeq)));
    else
        frame.withText("snapshot", snapshotText());
    session->line->send(std::move(frame));
    sessions.push_back(session);
    session->device()->lastSeen = Time::now();
    changes.notify();
    co_await saveState();
}

// Made of what the journal has, not of what the shop shows: that may still be lost in a crash.
std::string MainLink::snapshotText() const {
    std::string text = "{", collection;
    for (const auto& [key, version] : known.all()) {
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

Task<> MainLink::push(Session session, std::vector<RecordChange> pushed) {
    if (!session->line->isOpen()) co_return;
    if (shop.readOnly()) {
        session->refuse("mainBlocked");
        co_return;
    }
    journalLocalEdits();
    const std::string deviceId = session->deviceId;
    const AcceptResult result = acceptPush(shop, *journal, numbers, {std::move(pushed), deviceId});
    Json numbering;
    if (!result.fresh.empty()) {
        Json given = Json::object();
        for (const auto& temporary : result.fresh) given[temporary] = result.numbered.at(temporary);
        numbering = {{"numbers", given}, {"counters", counterValues(shop.record(settingsKey).json())}};
    }
    journal->add(result.changes, std::move(numbering));
    if (!co_await written()) {
        // The same push comes again, and gets the same numbers.
        journal->dropLast(result.changes.size());
        toldSeq = journal->lastSeq();
        reserve(result, deviceId);
        session->refuse("mainBlocked");
        co_return;
    }
    apply(result.changes);
    for (const auto& temporary : result.fresh)
        shop.log(tr("{temp} numbered {number}",
                    {{"temp", QString::fromStdString(temporary)},
                     {"number", QString::fromStdString(result.numbered.at(temporary))}}));
    if (!result.rejected.empty()) {
        const DeviceEntry* device = session->device();
        shop.log(trn(int(result.rejected.size()), "A change from {name} could not be read and was skipped",
                     "{n} changes from {name} could not be read and were skipped",
                     {{"name", QString::fromStdString(device ? device->name : "")}}));
    }
    tellAll(session, result.ack, result.rejected);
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
    for (const auto& change : accepted) {
        const RecordKey key = change.key();
        if (!last.contains(key)) order.push_back(key);
        last[key] = change.record;
    }
    for (const RecordKey& key : order) {
        const Version before = known[key], now = shop.record(key), &next = last[key];
        known.set(key, next);
        if (now.sameAs(before)) {
            records.push_back({key, next});
            continue;
        }
        const Json there = now.json(), mine = next.json();
        Json merged = mergeRecord(before.json(), key.col, {there, Time::now()}, {mine, Time()});
        if (key == settingsKey) merged = withCountersOf(std::move(merged), there);
        records.push_back({key, std::move(merged)});
    }
    if (!records.empty()) shop.apply(records);
    appliedSeq = journal->lastSeq();
}

void MainLink::tellAll(const Session& sender, const Texts& ack, const Texts& rejected) {
    const auto news = journal->since(toldSeq);
    toldSeq = journal->lastSeq();
    const std::string items = textOf(news);
    for (const auto& session : std::vector(sessions))
        if (session != sender && !news.empty())
            session->line->send(Frame("changes").withText("items", items));
    if (!sender) return;
    Frame answer("changes");
    answer.withText("items", items).with("ack", ack);
    if (!rejected.empty()) answer.with("rejected", rejected);
    sender->line->send(std::move(answer));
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
    co_await stateFile.save();
    shop.log(tr("{name} was removed from the shop", {{"name", QString::fromStdString(name)}}));
    for (const auto& session : std::vector(sessions))
        if (session->deviceId == deviceId) session->refuse("removed");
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
    if (std::erase_if(sessions, [&](const Session& s) { return s.get() == session; })) changes.notify();
}

// --- One session ---

void MainSession::received(std::string message) {
    if (!main || (!greeted && (waitingBytes += message.size()) > strangersLimit)) {
        close();
        return;
    }
    handle(shared_from_this(), std::move(message));
}

Task<> MainSession::handle(std::shared_ptr<MainSession> session, std::string message) {
    try {
        MainSession* own = session.get();
        co_await session->messages.run(
            [own, message = std::move(message)] { return own->handleFrame(message); });
    } catch (const std::exception&) {
        session->close();
    }
}

Task<> MainSession::handleFrame(std::string message) {
    if (!main || !wire) co_return;
    if (!line) {
        identify(message);
        co_return;
    }
    const Json frame = line->opened(message);
    if (!device() || !line->accept(frame)) {
        close();
        co_return;
    }
    const std::string type = plainText(at(frame, "type"));
    if (!greeted) {
        if (type == "hello")
            co_await hello(frame);
        else
            close();
    } else if (type == "push" && at(frame, "changes").is_array()) {
        auto changes = readChanges(at(frame, "changes"));
        const auto self = shared_from_this();
        MainLink* const to = main;
        co_await to->work.run([to, self, changes] { return to->push(self, changes); });
    } else if (type == "toSend" && at(frame, "sent").is_array()) {
        Texts numbers;
        for (const Json& number : at(frame, "sent")) numbers.push_back(plainText(number));
        co_await main->markSent(numbers);
    }
}

// The first message says who it is, so that the key can be found.
void MainSession::identify(const std::string& message) {
    const Json object = readJson(message);
    if (!object.is_object()) throw UnreadableData("not a message");
    deviceId = plainText(at(object, "deviceId"));
    const auto removed = main->state.removedKeys.find(deviceId);
    if (const auto* known = device()) {
        line = std::make_unique<SealedLine>(wire, known->key, SealedLine::End::main);
        return;
    }
    if (removed != main->state.removedKeys.end()) {
        line = std::make_unique<SealedLine>(wire, removed->second, SealedLine::End::main);
        line->session = randomBytes(16).toBase64().toStdString();
        line->send(Frame("removed"));
    } else
        wire->send(R"({"type":"removed"})");
    close();
}

Task<> MainSession::hello(const Json& frame) {
    if (at(frame, "nonce").is_string()) nonce = at(frame, "nonce");
    line->session = randomBytes(16).toBase64().toStdString();
    const qint64 theirTime = wholeAt(frame, "t"), proto = wholeAt(frame, "proto"),
                 lastSeq = wholeAt(frame, "lastSeq");
    if (std::abs(milliseconds(Time::now()) - theirTime) > clockTolerance) {
        refuse("clock");
        co_return;
    }
    if (proto < 2) {
        refuse("tooOld");
        co_return;
    }
    greeted = true;
    line->trust();
    line->send(Frame("known").with("nonce", nonce)); // before the welcome, which may be long
    const auto self = shared_from_this();
    MainLink* const to = main;
    co_await to->work.run([to, self, lastSeq] { return to->welcome(self, lastSeq); });
}

void MainSession::refuse(std::string_view type) {
    Frame frame(type);
    if (!nonce.is_null()) frame.with("nonce", nonce);
    line->send(std::move(frame));
    close();
}

void MainSession::close() {
    if (line) line->close();
    if (const auto closing = std::exchange(wire, nullptr)) closing->close();
    ended();
}

void MainSession::ended() {
    if (line) line->close();
    wire = nullptr;
    if (MainLink* const from = std::exchange(main, nullptr)) from->forget(this);
}

DeviceEntry* MainSession::device() const {
    if (!main) return nullptr;
    const auto found = main->state.devices.find(deviceId);
    return found == main->state.devices.end() ? nullptr : &found->second;
}
