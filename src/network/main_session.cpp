#include "network/main_session.h"

namespace {
constexpr qint64 clockTolerance = 300'000; // milliseconds
// Of somebody who isn't known yet, no more than this is kept.
constexpr size_t strangersLimit = 64 * 1024;
} // namespace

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
            [own, message = std::move(message)]() mutable { return own->handleFrame(std::move(message)); });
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
    Json frame;
    std::vector<RecordChange> changes;
    const auto read = [&, own = line.get()] {
        frame = own->opened(message);
        if (!at(frame, "changes").is_array()) return;
        changes = readChanges(at(frame, "changes"));
        frame["changes"] = Json::array(); // even to throw much away takes long
    };
    if (message.size() > longMessage)
        co_await main->files.aside(read);
    else
        read();
    if (!main || !device() || !line->accept(frame)) {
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
        const auto self = shared_from_this();
        MainLink* const to = main;
        co_await to->work.run([to, self, &changes] { return to->push(self, std::move(changes)); });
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
    if (std::abs(Time::now().micros() / 1000 - theirTime) > clockTolerance) {
        refuse("clock");
        co_return;
    }
    if (proto < 2) {
        refuse("tooOld");
        co_return;
    }
    greeted = true;
    line->trust(frame);
    line->send(
        Frame("known").with("nonce", nonce).with("pieces", true)); // before the welcome, which may be long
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
