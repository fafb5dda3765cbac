#include "network/member_link.h"

#include <QDebug>
#include <algorithm>

namespace {
// Takes a list or an object out of a frame, which is short then; empty when there is none.
std::string cutOut(std::string& frame, std::string_view name) {
    if (frame.find('"' + std::string(name) + "\":") == frame.npos) return {};
    for (const auto& [key, value] : membersOf(frame)) {
        if (key != name || (!value.starts_with('{') && !value.starts_with('['))) continue;
        std::string cut(value);
        frame.replace(size_t(value.data() - frame.data()), value.size(), value[0] == '{' ? "{}" : "[]");
        return cut;
    }
    return {};
}
} // namespace

MemberLink::MemberLink(LinkedShop& shop, NetworkFiles& files, LinkState& state, LinkStateFile& stateFile)
    : shop(shop)
    , files(files)
    , state(state)
    , stateFile(stateFile)
    , sync(shop, state) {}

MemberLink::~MemberLink() = default;

void MemberLink::start() { sync.start(); }

Task<> MemberLink::stop() {
    if (current) current->line.close();
    // The shop here is another one now, or another program has it with its state.
    if (now == LinkStatus::removed || shop.readOnly()) co_return;
    sync.diffNow();
    try {
        co_await stateFile.save();
    } catch (const FileError& error) {
        // The data file's last save asks about it.
        qWarning() << "shop link:" << error.what();
    }
}

void MemberLink::setStatus(LinkStatus status) {
    now = status;
    changes.notify();
}

// --- The data file and the state file ---

std::string MemberLink::textTaken() {
    sync.diffNow();
    editsInText = sync.editCount();
    return {};
}

Task<> MemberLink::beforeWriting() { co_await stateFile.save(); }

Task<> MemberLink::afterWriting() {
    sync.dataFileHolds(editsInText);
    co_await stateFile.save();
}

// --- Changes of this computer ---

Task<> MemberLink::shopChanged() {
    co_await work.run([this] { return noteAndSend(); });
}

Task<> MemberLink::noteAndSend() {
    if (now == LinkStatus::removed || shop.readOnly()) co_return;
    if (sync.diffNow()) changes.notify();
    co_await push();
}

Task<> MemberLink::push() {
    const Current session = current;
    const auto isReady = [&] { return session && session->welcomed && session->line.isOpen(); };
    if (!isReady()) co_return;
    auto unsent = sync.takeUnsent(session->pushed);
    if (unsent.empty()) co_return;
    bool saved = false;
    try {
        if (!hooks.sendMedia || co_await hooks.sendMedia(unsent)) {
            // Saved as being on its way first: after a crash it goes out again exactly as it was.
            co_await stateFile.save();
            saved = true;
        }
    } catch (const std::exception& error) {
        qWarning() << "shop link:" << error.what();
    }
    if (!saved) {
        sync.dontSend(unsent);
        co_return;
    }
    if (!isReady()) co_return;
    for (auto& change : unsent) change.seq = 0;
    session->line.send(Frame("push").withText("changes", textOf(unsent)));
    for (const auto& change : unsent) session->pushed.insert(change.changeKey());
}

std::string MemberLink::nextTempNumber() {
    QByteArray own = sha256Hex(QByteArray::fromStdString(state.deviceId));
    while (own.left(4).toInt() / 100 == 20) own.remove(0, 1); // reads as a year of real numbers
    return "T-" + own.left(4).toUpper().toStdString() + '-' + std::to_string(++state.tempCounter);
}

// --- The session ---

void MemberLink::connect(std::shared_ptr<Wire> wire) {
    wire->send(jsonText({{"deviceId", state.deviceId}}));
    current =
        std::make_shared<Session>(SealedLine(std::move(wire), state.deviceKey, SealedLine::End::member));
    current->nonce = randomBytes(16).toBase64().toStdString();
    current->line.send(Frame("hello")
                           .with("proto", 2)
                           .with("shopId", state.shopId)
                           .with("deviceId", state.deviceId)
                           .with("lastSeq", state.lastSeq)
                           .with("t", mainNow().micros() / 1000)
                           .with("nonce", current->nonce)
                           .with("pieces", true));
}

SessionEnd MemberLink::ended() {
    const Current session = std::exchange(current, nullptr);
    if (!session) return SessionEnd::failed;
    session->line.close();
    if (now == LinkStatus::connected) setStatus(LinkStatus::offline);
    return session->welcomed && session->end == SessionEnd::failed ? SessionEnd::lost : session->end;
}

void MemberLink::received(std::string message) {
    if (!current) return;
    if (!std::exchange(current->heard, true)) trustMain(message);
    handle(current, std::move(message));
}

// Long messages may come from somebody who has the key and answers this very hello.
void MemberLink::trustMain(const std::string& message) {
    try {
        const Json frame = current->line.opened(message);
        if (at(frame, "nonce") == current->nonce) current->line.trust(frame);
    } catch (const LinkAuthError&) {
        // The message itself will end the session.
    }
}

Task<> MemberLink::handle(Current session, std::string message) {
    try {
        // A message may have its turn when the link has gone: its session lives as long as the one before.
        co_await session->messages.run(
            [this, session, message = std::move(message), here = std::weak_ptr(standing)]() mutable {
                if (here.expired()) throw Gone();
                return handleFrame(session, std::move(message));
            });
    } catch (const LinkAuthError&) {
        session->line.close();
    } catch (const std::exception& error) {
        qWarning() << "shop link:" << error.what();
        session->line.close();
    }
}

void MemberLink::end(const Current& session, SessionEnd how, LinkStatus shown) {
    session->end = how;
    session->line.close();
    setStatus(shown);
}

Task<> MemberLink::handleFrame(Current session, std::string message) {
    if (!session->line.isOpen()) co_return;
    // Many records are read and compared with those here where it holds up nobody.
    const bool isLong = message.size() > longMessage;
    const auto received = std::make_shared<Received>();
    const auto open = [&session, &message, &received, &shop = shop] {
        *received = read(session->line.openedText(message), shop);
    };
    if (isLong)
        co_await files.aside(open);
    else
        open();
    if (!session->line.isOpen()) co_return;
    std::vector<std::pair<Version*, Version>> pairs;
    for (auto& [key, version] : received->everything) pairs.emplace_back(&version, sync.here(key));
    for (auto& change : received->changes) pairs.emplace_back(&change.record, sync.here(change.key()));
    const auto compare = [&pairs] {
        for (auto& [arrived, here] : pairs)
            if (arrived->sameAs(here)) *arrived = std::move(here);
    };
    if (isLong)
        co_await files.aside(compare);
    else
        compare();
    if (!session->line.isOpen()) co_return;
    const Json& frame = received->frame;
    if (!frame.is_object()) throw LinkAuthError();
    const std::string type = plainText(at(frame, "type"));
    if (type == "removed" && session->line.isNext(frame)) {
        end(session, SessionEnd::stop, LinkStatus::removed);
        if (hooks.removed) co_await hooks.removed();
        co_return;
    }
    if (!session->line.accept(frame)) {
        session->line.close();
        co_return;
    }
    const bool answersHello = !session->welcomed && at(frame, "nonce") == session->nonce;
    if (type == "clock" || type == "mainBlocked" || type == "tooOld") {
        if (!answersHello && (type == "clock" || !session->welcomed))
            session->line.close();
        else if (type == "clock")
            end(session, SessionEnd::clock, LinkStatus::clockWrong);
        else if (type == "mainBlocked")
            end(session, SessionEnd::blocked, LinkStatus::mainBlocked);
        else
            end(session, SessionEnd::stop, LinkStatus::tooOld);
    } else if (type == "welcome") {
        if (!answersHello)
            session->line.close();
        else if (plainText(at(frame, "fingerprint")) != state.mainFingerprint)
            end(session, SessionEnd::otherMain, LinkStatus::otherMain);
        else if (wholeAt(frame, "proto") < 2)
            end(session, SessionEnd::blocked, LinkStatus::mainTooOld);
        else
            co_await work.run([=, this] { return welcome(session, received); });
    } else if (type == "changes") {
        if (session->welcomed)
            co_await work.run([=, this] { return takeChanges(session, received); });
        else
            session->line.close();
    } else if (type == "toSend")
        setToSend(at(frame, "numbers"));
}

// Records as this shop keeps them; those that it can't read stay as they came.
MemberLink::Received MemberLink::read(std::string text, const LinkedShop& shop) {
    Received received;
    const auto prepare = [&shop](const RecordKey& key, Version& version) {
        if (const Version ready = shop.prepared(key, version)) version = ready;
    };
    const std::string snapshot = cutOut(text, "snapshot");
    if (snapshot.starts_with('{'))
        for (const auto& [col, collection] : membersOf(snapshot))
            for (const auto& [id, record] : membersOf(collection)) {
                received.everything.push_back({{col, id}, Version::fromText(std::string(record))});
                prepare(received.everything.back().key, received.everything.back().version);
            }
    for (const char* list : {"changes", "items"})
        if (const std::string cut = cutOut(text, list); !cut.empty())
            for (auto& change : readChanges(readJson(cut))) {
                if (change.record) prepare(change.key(), change.record);
                received.changes.push_back(std::move(change));
            }
    received.frame = readJson(text);
    return received;
}

Task<> MemberLink::welcome(Current session, Message message) {
    const Json& frame = message->frame;
    if (!session->line.isOpen()) co_return;
    if (shop.readOnly()) co_return session->line.close();
    if (at(frame, "now").is_number())
        clockOffset = std::chrono::milliseconds(wholeAt(frame, "now")) -
                      std::chrono::microseconds(Time::now().micros());
    const bool isCopy = at(frame, "snapshot").is_object();
    // Also when the main computer has lost what this one knows: nobody else may have it.
    if (isCopy && (state.lastSeq || !state.outbox.empty()) && hooks.backupBeforeCopy) {
        const auto here = std::weak_ptr(standing);
        co_await hooks.backupBeforeCopy();
        if (here.expired()) throw Gone();
    }

    sync.diffNow();
    const qint64 seq = wholeAt(frame, "seq");
    if (isCopy)
        sync.applySnapshot(message->everything, seq);
    else {
        sync.applyItems(message->changes);
        state.lastSeq = std::max(state.lastSeq, seq);
    }
    if (const auto* name = textAt(frame, "mainName")) state.mainName = *name;
    session->welcomed = true;
    tellSent(*session);
    setToSend(at(frame, "toSend"));
    setStatus(LinkStatus::connected);
    co_await push();
}

Task<> MemberLink::takeChanges(Current session, Message message) {
    const Json& frame = message->frame;
    const auto texts = [&](const char* key) {
        std::vector<std::string> list;
        for (const Json& item : at(frame, key)) list.push_back(plainText(item));
        return list;
    };
    const auto acked = texts("ack");
    for (const auto& key : acked) session->pushed.erase(key);
    sync.diffNow();
    sync.applyItems(message->changes);
    if (const int refused = sync.ack(acked, texts("rejected")))
        shop.log(trn(refused, "A change was refused by the main computer and not saved there",
                     "{n} changes were refused by the main computer and not saved there"));
    changes.notify();
    co_await push();
}

// --- Documents that customers still have to get ---

void MemberLink::setToSend(const Json& numbers) {
    std::vector<std::string> open;
    for (const Json& number : numbers) open.push_back(plainText(number));
    std::erase_if(sentUntold, [&](const auto& number) { return !std::ranges::count(open, number); });
    std::erase_if(open, [&](const auto& number) { return std::ranges::count(sentUntold, number); });
    numbersToSend = std::move(open);
    changes.notify();
}

Task<> MemberLink::markSent(std::string number) {
    std::erase(numbersToSend, number);
    sentUntold.push_back(number);
    if (current && current->welcomed) tellSent(*current);
    changes.notify();
    co_return;
}

void MemberLink::tellSent(Session& session) {
    if (!sentUntold.empty()) session.line.send(Frame("toSend").with("sent", sentUntold));
}
