#include "network/member_client.h"

#include "network/dial.h"
#include "network/discovery.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {
constexpr auto firstRetry = 1s, longestRetry = 30s, discoveryWait = 2s, welcomeWait = 30s;
}

MemberClient::MemberClient(LinkedShop& shop, NetworkFiles& files, LinkState& state)
    : shop(shop)
    , state(state)
    , stateFile(files, state)
    , exchange(shop, files, state, stateFile) {}

MemberClient::~MemberClient() = default;

void MemberClient::start() {
    if (running) return;
    if (state.role != LinkRole::member || state.deviceKey.isEmpty())
        throw Refusal(QStringLiteral("This device is not a member of a shop"));
    running = true;
    exchange.start();
    exchange.setStatus(LinkStatus::offline);
    listening = exchange.listen([this] { rememberPlace(); });
    watch = std::make_unique<ChangeWatch>(shop, [this] { exchange.shopChanged(); });
    loop.run([this] { return keepConnected(); });
}

Task<> MemberClient::stop() {
    if (!std::exchange(running, false)) co_return;
    watch.reset();
    if (wake) wake->give(true);
    if (wire) wire->close();
    co_await loop.run([]() -> Task<> { co_return; }); // when it has ended
    co_await exchange.stop();
}

Task<> MemberClient::keepConnected() {
    std::chrono::milliseconds wait = firstRetry;
    while (running) {
        const SessionEnd end = co_await attempt();
        if (!running || end == SessionEnd::stop) co_return;
        if (end == SessionEnd::lost) wait = firstRetry;
        co_await pause(wait);
        if (end != SessionEnd::lost) wait = std::min<std::chrono::milliseconds>(wait * 2, longestRetry);
    }
}

Answer<bool>::Wait MemberClient::pause(std::chrono::milliseconds time) {
    const Answer<bool> over;
    wake = over;
    QTimer::singleShot(time, this, [over] { over.give(true); });
    return over;
}

Answer<bool>::Wait MemberClient::connectionEnds() {
    const Answer<bool> over;
    wire->listen({.message = [this](std::string message) { exchange.received(std::move(message)); },
                  .ended = [over] { over.give(true); }});
    return over;
}

// Every address that is known, then a question to the whole network.
Task<SessionEnd> MemberClient::attempt() {
    bool otherMain = false;
    const auto addresses = state.mainAddresses;
    for (size_t i = 0; i <= addresses.size() && running; ++i) {
        Place next;
        if (i < addresses.size())
            next = {QString::fromStdString(addresses[i]), state.mainPort};
        else {
            const QString shopId = QString::fromStdString(state.shopId);
            const auto found = co_await findMain(whereIs(shopId), shopId, discoveryWait);
            if (!found || !running) break;
            next = {found->address, found->port};
        }
        const SessionEnd end = co_await session(next.host, next.port);
        if (end == SessionEnd::otherMain)
            otherMain = true;
        else if (end != SessionEnd::failed)
            co_return end;
    }
    if (!running) co_return SessionEnd::stop;
    exchange.setStatus(otherMain                  ? LinkStatus::otherMain
                       : ownAddresses().isEmpty() ? LinkStatus::offline
                                                  : LinkStatus::mainOff);
    co_return otherMain ? SessionEnd::otherMain : SessionEnd::failed;
}

Task<SessionEnd> MemberClient::session(QString host, int port) {
    if (port < 1) co_return SessionEnd::failed;
    wire = co_await dial(host, port, "/link");
    if (!wire) co_return SessionEnd::failed;
    if (!running) {
        wire.reset();
        co_return SessionEnd::stop;
    }
    place = {host, port};
    const auto ended = connectionEnds();
    exchange.connect(wire);
    expectWelcome(wire);
    co_await ended;
    wire.reset();
    const SessionEnd end = exchange.ended();
    co_return end;
}

void MemberClient::expectWelcome(std::weak_ptr<SocketWire> over) {
    QTimer::singleShot(welcomeWait, this, [this, over] {
        const auto late = over.lock();
        if (!late || late != wire || exchange.status() == LinkStatus::connected) return;
        if (late->isReceiving(welcomeWait))
            expectWelcome(over);
        else
            late->close();
    });
}

MemberClient::Place MemberClient::mainPlace() const {
    return exchange.status() == LinkStatus::connected ? place : Place();
}

void MemberClient::rememberPlace() {
    const Place reached = mainPlace();
    const std::string host = reached.host.toStdString();
    if (host.empty() ||
        (!state.mainAddresses.empty() && state.mainAddresses[0] == host && state.mainPort == reached.port))
        return;
    std::erase(state.mainAddresses, host);
    state.mainAddresses.insert(state.mainAddresses.begin(), host);
    state.mainPort = reached.port;
}

Task<> MemberClient::updateMain(JoinInvite invite) {
    const std::string fingerprint = invite.fingerprint.toStdString();
    if (invite.shopId.toStdString() != state.shopId ||
        (!fingerprint.empty() && !state.mainFingerprint.empty() && fingerprint != state.mainFingerprint))
        throw WrongShop();
    if (invite.addresses.isEmpty() || invite.port < 1) co_return;
    std::vector<std::string> addresses;
    for (const QString& address : invite.addresses) addresses.push_back(address.toStdString());
    for (const auto& address : state.mainAddresses)
        if (!std::ranges::count(addresses, address)) addresses.push_back(address);
    state.mainAddresses = addresses;
    state.mainPort = invite.port;
    co_await stateFile.save();
    if (wake) wake->give(true);
}
