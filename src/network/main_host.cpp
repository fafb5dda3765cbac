#include "network/main_host.h"

#include "network/main_session.h"
#include "network/socket_wire.h"

#include <QSysInfo>
#include <QWebSocket>

using namespace std::chrono_literals;

namespace {

constexpr auto askEvery = 60s, otherMainForgotten = 180s;

std::string randomHex(int bytes) { return randomBytes(bytes).toHex().toStdString(); }

// Hands what comes over a socket to a session, which lives as long as its socket.
template <class Session>
void serveWith(const std::shared_ptr<SocketWire>& wire, std::shared_ptr<Session> session) {
    wire->listen({.message = [session](std::string message) { session->received(std::move(message)); },
                  .ended = [session, wire]() mutable { session->ended(); }});
}

} // namespace

MainHost::MainHost(LinkedShop& shop, NetworkFiles& files, LinkState& state, Extras extras)
    : shop(shop)
    , state(state)
    , extras(std::move(extras))
    , stateFile(files, state)
    , exchange(shop, files, state, stateFile) {
    connect(&asking, &QTimer::timeout, this, [this] { askForOthers(); });
}

MainHost::~MainHost() = default;

Task<> MainHost::start(quint16 port) {
    if (isRunning()) co_return;
    prepareState();
    co_await stateFile.save();
    co_await exchange.start();
    serve(port);
    watch = std::make_unique<ChangeWatch>(shop, [this] { exchange.shopChanged(); });
    asking.start(askEvery);
    discovery->ask();
    changes.notify();
}

void MainHost::prepareState() {
    if (state.keys.is_null()) state.keys = LinkKeys::generate().toJson();
    keys = LinkKeys::fromJson(state.keys);
    if (state.shopId.empty()) state.shopId = randomHex(8);
    if (state.shopName.empty()) state.shopName = shop.name();
    if (state.mainName.empty()) state.mainName = QSysInfo::machineHostName().toStdString();
}

void MainHost::serve(quint16 port) {
    desk =
        std::make_unique<JoinDesk>(keys, [this](JoinRequest request) { return admit(std::move(request)); });
    media = std::make_unique<MediaStore>(extras.mediaFolder, state);
    auto listening = std::make_unique<HttpServer>(HttpServer::Routes{
        .admit = [this](const HttpRequest& request) -> std::variant<qint64, HttpAnswer> {
            if (request.path.startsWith("/media/")) return media->admit(request);
            if (request.path.startsWith("/d/") && extras.pages) return 16 * 1024;
            return HttpAnswer{404};
        },
        .answer = [this](HttpRequest request) { return answer(std::move(request)); },
        .isSocket = [](const QByteArray& path) { return path == "/link" || path == "/join"; },
        .socket = [this](QWebSocket* socket) { welcomeSocket(socket); }});
    listening->listen(port);
    server = std::move(listening);
    discovery = std::make_unique<DiscoveryAnswers>(
        DiscoveryAnswers::Shop{.id = QString::fromStdString(state.shopId),
                               .instance = QString::fromStdString(randomHex(6)),
                               .port = server->port(),
                               .knowsCode = [this](const QByteArray& code) { return desk->knowsCode(code); },
                               .otherMainHeard =
                                   [this] {
                                       otherMainHeard = true;
                                       otherMainAt = Time::now();
                                       changes.notify();
                                   }});
}

Task<> MainHost::stop() {
    if (!isRunning()) co_return;
    watch.reset();
    asking.stop();
    discovery.reset();
    co_await exchange.stop();
    desk.reset();
    server.reset();
    media.reset();
    changes.notify();
}

void MainHost::askForOthers() {
    if (otherMainHeard && Time::now() - otherMainAt >= otherMainForgotten) {
        otherMainHeard = false;
        changes.notify();
    }
    discovery->ask();
}

void MainHost::welcomeSocket(QWebSocket* socket) {
    const QString path = socket->requestUrl().path();
    const auto wire = std::make_shared<SocketWire>(socket);
    if (path == "/join")
        serveWith(wire, std::make_shared<JoinVisit>(*desk, wire));
    else
        serveWith(wire, exchange.connect(wire));
}

Task<HttpAnswer> MainHost::answer(HttpRequest request) {
    const bool isMedia = request.path.startsWith("/media/");
    HttpAnswer answer =
        co_await (isMedia ? media->answer(std::move(request)) : extras.pages(std::move(request)));
    co_return answer;
}

JoinInvite MainHost::newInvite() {
    return {.shopId = QString::fromStdString(state.shopId),
            .shopName = QString::fromStdString(state.shopName),
            .addresses = ownAddresses(),
            .port = port(),
            .code = QString::fromLatin1(desk->newCode()),
            .fingerprint = QString::fromLatin1(fingerprint(keys.publicKey))};
}

Task<Json> MainHost::admit(JoinRequest request) {
    DeviceEntry device{.name = request.name.toStdString(),
                       .platform = request.platform.toStdString(),
                       .key = deriveDeviceKey(request.sharedSecret, request.code),
                       .joinedAt = Time::now()};
    do device.id = randomHex(8);
    while (state.devices.contains(device.id) || state.removedKeys.contains(device.id) ||
           device.id == state.deviceId);
    const LinkRole before = state.role;
    state.devices[device.id] = device;
    if (state.role == LinkRole::solo) state.role = LinkRole::main;
    bool saved = false;
    try {
        co_await stateFile.save();
        saved = true;
    } catch (const FileError&) {
    }
    if (!saved) {
        // No computer stays in the list that never heard of it.
        state.devices.erase(device.id);
        state.role = before;
        throw FileError(QStringLiteral("The shop's network cannot be saved"));
    }
    shop.log(::tr("{name} joined the shop", {{"name", request.name}}));
    changes.notify();
    Json answer{{"deviceId", device.id},
                {"shopId", state.shopId},
                {"shopName", state.shopName},
                {"mainName", state.mainName},
                {"mainPublicKey", keys.publicKey.toBase64().toStdString()}};
    co_return answer;
}
