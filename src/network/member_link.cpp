#include "network/member_link.h"

#include <QDebug>
#include <algorithm>

namespace {
constexpr size_t longMessage = 100'000;

// Takes the whole shop out of a welcome; empty when there is none.
std::string cutSnapshot(std::string& frame) {
    if (frame.find(R"("snapshot":{)") == frame.npos) return {};
    for (const auto& [key, value] : membersOf(frame)) {
        if (key != "snapshot" || !value.starts_with('{')) continue;
        std::string snapshot(value);
        frame.replace(size_t(value.data() - frame.data()), value.size(), "{}");
        return snapshot;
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
    const QByteArray prefix = sha256Hex(QByteArray::fromStdString(state.deviceId)).left(4).toUpper();
    return "T-" + prefix.toStdString() + '-' + std::to_string(++state.tempCounter);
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
                           .with("nonce", current->nonce));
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
        if (at(current->line.opened(message), "nonce") == current->nonce) current->line.trust();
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
    // A whole shop is read where it holds up nobody.
    const auto everything = std::make_shared<std::vector<StoredRecord>>();
    Json read;
    const auto open = [&session, &message, &read, &everything, &shop = shop] {
        std::string text = session->line.openedText(message);
        const std::string snapshot = cutSnapshot(text);
        read = readJson(text);
        if (snapshot.empty()) return;
        for (const auto& [col, collection] : membersOf(snapshot))
            for (const auto& [id, record] : membersOf(collection)) {
                const Version sent = Version::fromText(std::string(record));
                const Version ready = shop.prepared({col, id}, sent);
                everything->push_back({{col, id}, ready ? ready : sent});
            }
    };
    if (message.size() > longMessage) {
        co_await files.aside(open);
        if (!session->line.isOpen()) co_return;
    } else
        open();
    const auto received = std::make_shared<const Json>(std::move(read));
    const Json& frame = *received;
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
            co_await work.run([=, this] { return welcome(session, received, everything); });
    } else if (type == "changes") {
        if (session->welcomed)
            co_await work.run([=, this] { return takeChanges(session, received); });
        else
            session->line.close();
    } else if (type == "numbered" && at(frame, "map").is_object()) {
        for (const auto& [temporary, real] : at(frame, "map").items())
            realNumbers[temporary] = plainText(real);
        changes.notify();
    } else if (type == "toSend")
        setToSend(at(frame, "numbers"));
}

Task<> MemberLink::welcome(Current session, Message message, Records everything) {
    const Json& frame = *message;
    if (!session->line.isOpen()) co_return;
    if (shop.readOnly()) co_return session->line.close();
    if (at(frame, "now").is_number())
        clockOffset = std::chrono::milliseconds(wholeAt(frame, "now")) -
                      std::chrono::microseconds(Time::now().micros());
    const bool isCopy = at(frame, "snapshot").is_object();
    if (isCopy && !state.outbox.empty() && hooks.backupBeforeCopy) co_await hooks.backupBeforeCopy();

    sync.diffNow();
    const qint64 seq = wholeAt(frame, "seq");
    if (isCopy)
        sync.applySnapshot(*everything, seq);
    else {
        sync.applyItems(readChanges(at(frame, "changes")));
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
    const Json& frame = *message;
    const auto texts = [&](const char* key) {
        std::vector<std::string> list;
        for (const Json& item : at(frame, key)) list.push_back(plainText(item));
        return list;
    };
    const auto acked = texts("ack");
    for (const auto& key : acked) session->pushed.erase(key);
    sync.diffNow();
    sync.applyItems(readChanges(at(frame, "items")));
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
