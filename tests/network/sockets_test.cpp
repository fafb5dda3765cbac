#include "json_shop.h"
#include "network/dial.h"
#include "network/folder_files.h"
#include "network/join_shop.h"
#include "network/main_host.h"
#include "network/member_client.h"
#include "support/wait.h"
#include "util/files.h"

#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QWebSocketServer>
#include <gtest/gtest.h>
#include <random>

// Real computers of one shop on this one, over real sockets and files.

namespace {

// A shop without a data file of its own.
struct QuickShop : JsonShop {
    using JsonShop::JsonShop;
    Task<bool> save() override { co_return true; }
};

Task<HttpAnswer> lengthOf(HttpRequest request) {
    co_return HttpAnswer{.body = QByteArray::number(request.body.size())};
}

struct MainComputer {
    QTemporaryDir folder;
    QuickShop shop{
        readJson(R"({"items":[{"id":"i","name":"Part","stock":10}],"settings":{"nextJobNumber":1}})")};
    LinkState state{.role = LinkRole::solo, .deviceId = "main"};
    FolderFiles files{folder.path()};
    MainHost host{shop, files, state, {.mediaFolder = folder.path(), .pages = lengthOf}};

    MainComputer() { finished(host.start(0)); }
    ~MainComputer() { finished(host.stop()); }
    JoinInvite invite() {
        JoinInvite made = host.newInvite();
        made.addresses = QStringList{"127.0.0.1"};
        return made;
    }
};

struct MemberComputer {
    QTemporaryDir folder;
    QuickShop shop;
    LinkState state;
    FolderFiles files{folder.path()};
    std::unique_ptr<MemberClient> client;

    explicit MemberComputer(MainComputer& main) {
        JoinCancel cancel;
        QString digits;
        auto joining =
            joinShop(main.invite(), "Bench", {}, cancel, [&](const QString& shown) { digits = shown; });
        EXPECT_TRUE(comesTrue([&] { return main.host.joining()->pending().has_value(); }));
        EXPECT_EQ(main.host.joining()->pending()->digits, digits);
        EXPECT_EQ(digits.size(), 4);
        main.host.joining()->approve();
        state = finished(std::move(joining));
        client = std::make_unique<MemberClient>(shop, files, state);
        client->start();
        EXPECT_TRUE(comesTrue([&] { return client->link().status() == LinkStatus::connected; }));
    }
    ~MemberComputer() { finished(client->stop()); }
};

const RecordKey part{"items", "i"};
Json stock(int count) { return {{"id", "i"}, {"name", "Part"}, {"stock", count}}; }

QByteArray httpAnswer(quint16 port, const QByteArray& request) {
    QTcpSocket socket;
    QByteArray answer;
    bool over = false;
    QObject::connect(&socket, &QTcpSocket::readyRead, [&] { answer += socket.readAll(); });
    QObject::connect(&socket, &QTcpSocket::disconnected, [&] { over = true; });
    socket.connectToHost("127.0.0.1", port);
    socket.write(request);
    EXPECT_TRUE(comesTrue([&] { return over; }));
    return answer;
}

} // namespace

TEST(ShopNetwork, AComputerJoinsAndBothShowTheSameShop) {
    MainComputer main;
    MemberComputer bench(main), office(main);
    EXPECT_EQ(main.state.role, LinkRole::main);
    EXPECT_EQ(jsonText(bench.shop[part]), jsonText(stock(10)));

    bench.shop.set(part, stock(8));
    office.shop.set(part, stock(7));
    bench.client->link().shopChanged();
    office.client->link().shopChanged();
    for (JsonShop* shop : {&main.shop, &bench.shop, &office.shop})
        EXPECT_TRUE(comesTrue([&] { return (*shop)[part] == stock(5); })) << (*shop)[part];

    auto& seen = main.state.devices.at(office.state.deviceId).lastSeen;
    seen.reset();
    finished(office.client->stop());
    EXPECT_TRUE(comesTrue([&] { return seen.has_value(); })); // when it left
    office.client->start();
    EXPECT_TRUE(comesTrue([&] { return main.host.link().connected() == 2; }));

    finished(main.host.link().remove(bench.state.deviceId));
    EXPECT_TRUE(comesTrue([&] { return bench.client->link().status() == LinkStatus::removed; }));
    EXPECT_EQ(main.host.link().connected(), 1u);
}

TEST(ShopNetwork, LongMessagesTravelInPiecesAndNothingOvertakesThem) {
    MainComputer main;
    MemberComputer bench(main);
    const auto note = [](char letter) { return Json{{"id", "n"}, {"text", std::string(600'000, letter)}}; };
    const RecordKey key{"todayNotes", "n"};
    bench.shop.set(key, note('a'));
    bench.client->link().shopChanged();
    EXPECT_TRUE(comesTrue([&] { return main.shop[key] == note('a'); }));
    main.shop.set(key, note('b'));
    main.host.link().shopChanged();
    main.host.link().markSent({"R-1"});
    EXPECT_TRUE(comesTrue([&] { return bench.shop[key] == note('b'); }));

    // One that is removed while a message to it is made hears of that, and nothing else.
    struct Heard : Wire {
        void send(std::string message) override { messages.push_back(std::move(message)); }
        void close() override { closed = true; }
        std::vector<std::string> messages;
        bool closed = false;
    };
    const QByteArray secret(32, 'k');
    for (const bool isRemoved : {false, true}) {
        const auto wire = std::make_shared<Heard>();
        SealedLine line(wire, secret, SealedLine::End::main), member({}, secret, SealedLine::End::member);
        line.session = "session";
        const auto place = line.keepPlace();
        line.send(Frame("short"));
        EXPECT_TRUE(wire->messages.empty());
        if (isRemoved) line.close();
        line.sendSealed(line.sealed(Frame("long"), place));
        std::string order;
        for (const auto& message : wire->messages) {
            const Json frame = member.opened(message);
            EXPECT_TRUE(member.accept(frame));
            order += *textAt(frame, "type") + ' ';
        }
        EXPECT_EQ(order, isRemoved ? "short " : "long short ");
        EXPECT_EQ(wire->closed, isRemoved);
    }
}

TEST(ShopNetwork, AMemberMayEndWhileItsShopIsStillBackedUp) {
    MainComputer main;
    MemberComputer bench(main);
    finished(bench.client->stop());
    const auto start = [&](std::function<Task<>()> backUp) {
        bench.state.lastSeq = std::numeric_limits<qint64>::max(); // so a whole copy comes
        bench.client = std::make_unique<MemberClient>(bench.shop, bench.files, bench.state);
        bench.client->link().hooks.backupBeforeCopy = std::move(backUp);
        bench.client->start();
    };
    bool begun = false;
    const Answer<bool> backedUp;
    const std::function<Task<>()> slowly = [&]() -> Task<> {
        begun = true;
        co_await backedUp;
    };
    start(slowly);
    ASSERT_TRUE(comesTrue([&] { return begun; }));
    finished(bench.client->stop());
    start({});
    backedUp.give(true);
    EXPECT_TRUE(comesTrue([&] { return bench.client->link().status() == LinkStatus::connected; }));
}

TEST(ShopNetwork, NobodyWaitsLongForASleepingComputerToTakeTheRest) {
    QWebSocketServer asleep(QString(), QWebSocketServer::NonSecureMode);
    ASSERT_TRUE(asleep.listen(QHostAddress::LocalHost));
    const auto wire = finished(dial("127.0.0.1", asleep.serverPort(), "/link"));
    ASSERT_TRUE(wire && comesTrue([&] { return asleep.hasPendingConnections(); }));
    const std::unique_ptr<QWebSocket> other(asleep.nextPendingConnection());
    other->setReadBufferSize(1000);
    bool ended = false;
    wire->listen({.message = [](const std::string&) {}, .ended = [&] { ended = true; }});
    wire->send(std::string(20'000'000, 'x'));
    wire->close();
    EXPECT_TRUE(comesTrue([&] { return ended; }, 20000));
}

TEST(ShopNetwork, WrongCodesEndAnInvitation) {
    MainComputer main;
    const JoinInvite invite = main.invite();
    const auto join = [&](const QString& code) {
        JoinInvite tried = invite;
        tried.code = code;
        JoinCancel cancel;
        try {
            finished(joinShop(tried, "Stranger", {}, cancel, [](const QString&) {}));
        } catch (const JoinError& error) {
            return error.why;
        }
        return JoinFailure::cancelled;
    };
    for (int i = 0; i < 5; ++i) EXPECT_EQ(join("wrong"), JoinFailure::codeGone);
    EXPECT_TRUE(main.host.joining()->spent());
    EXPECT_EQ(join(invite.code), JoinFailure::codeGone);
}

TEST(ShopNetwork, StrangersGetNothing) {
    MainComputer main;
    MemberComputer bench(main);
    const quint16 port = main.host.port();
    std::mt19937 random(1);
    const std::string hello =
        seal(bench.state.deviceKey, R"({"type":"hello","dir":"d","ctr":1,"proto":2,"t":0})");
    const std::vector<std::vector<std::string>> attempts{
        {"nonsense"},
        {"[]"},
        {R"({"deviceId":"nobody"})"},
        {jsonText({{"deviceId", bench.state.deviceId}}), "{}"},
        {jsonText({{"deviceId", bench.state.deviceId}}), seal(randomBytes(32), "{}")},
        {jsonText({{"deviceId", bench.state.deviceId}}), hello}, // from long ago
        {std::string(100'000, '[')},
        {std::string(60'000, '['), std::string(60'000, '[')},
    };
    for (const auto& messages : attempts) {
        const auto wire = finished(dial("127.0.0.1", port, "/link"));
        ASSERT_TRUE(wire);
        bool ended = false;
        wire->listen({.message = [](const std::string&) {}, .ended = [&] { ended = true; }});
        for (const auto& message : messages) wire->send(message);
        EXPECT_TRUE(comesTrue([&] { return ended; })) << messages[0].substr(0, 50);
    }
    EXPECT_TRUE(httpAnswer(port, "GET / HTTP/1.1\r\n\r\n").startsWith("HTTP/1.1 404"));
    EXPECT_TRUE(httpAnswer(port, "nonsense\r\n\r\n").startsWith("HTTP/1.1 400"));
    EXPECT_TRUE(httpAnswer(port, "PUT /media/a.jpg HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n")
                    .startsWith("HTTP/1.1 403"));
    const auto form = [&](int length) {
        return httpAnswer(port, "POST /d/token/checkin HTTP/1.1\r\nContent-Length: " +
                                    QByteArray::number(length) + "\r\n\r\n" + QByteArray(length, 'x'));
    };
    EXPECT_TRUE(form(16'384).endsWith("\r\n\r\n16384"));
    EXPECT_TRUE(form(16'385).startsWith("HTTP/1.1 413"));
    EXPECT_EQ(main.host.link().connected(), 1u);
    EXPECT_EQ(jsonText(main.shop[part]), jsonText(stock(10)));
}

TEST(ShopNetwork, NobodyTakesAllConnections) {
    MainComputer main;
    std::vector<std::unique_ptr<QTcpSocket>> held;
    for (int i = 0; i < 60; ++i) {
        held.push_back(std::make_unique<QTcpSocket>());
        held.back()->connectToHost("127.0.0.1", main.host.port());
    }
    const auto open = [&] {
        return std::ranges::count_if(
            held, [](const auto& one) { return one->state() == QAbstractSocket::ConnectedState; });
    };
    EXPECT_TRUE(comesTrue([&] { return open() == 30; })) << open();
    held.clear();
    EXPECT_TRUE(comesTrue([&] { return httpAnswer(main.host.port(), "GET / HTTP/1.1\r\n\r\n").size() > 0; }));
}

TEST(ShopNetwork, FilesTravelSealedAndAreNeverReplaced) {
    MainComputer main;
    MemberComputer bench(main);
    QNetworkAccessManager manager;
    const auto ask = [&](const QByteArray& method, const QByteArray& name, const QByteArray& plain = {},
                         qint64 late = 0) {
        QNetworkRequest request(
            QUrl(QStringLiteral("http://127.0.0.1:%1/media/%2").arg(main.host.port()).arg(QString(name))));
        const auto headers = mediaHeaders(bench.state.deviceId, bench.state.deviceKey, method, name,
                                          Time::now().micros() / 1'000'000 - late, plain);
        for (auto it = headers.begin(); it != headers.end(); ++it) request.setRawHeader(it.key(), it.value());
        const bool put = method == "PUT";
        std::unique_ptr<QNetworkReply> reply(manager.sendCustomRequest(
            request, method, put ? sealBytes(bench.state.deviceKey, plain) : QByteArray()));
        EXPECT_TRUE(comesTrue([&] { return reply->isFinished(); }));
        const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
        return std::pair(status, status == 200 && !put ? openBytes(bench.state.deviceKey, reply->readAll())
                                                       : QByteArray());
    };
    EXPECT_EQ(ask("GET", "a.jpg").first, 404);
    EXPECT_EQ(ask("PUT", "a.jpg", "picture").first, 200);
    EXPECT_EQ(ask("PUT", "a.jpg", "picture").first, 200);
    EXPECT_EQ(ask("PUT", "a.jpg", "another").first, 409);
    EXPECT_EQ(ask("GET", "a.jpg"), std::pair(200, QByteArray("picture")));
    EXPECT_EQ(ask("GET", ".hidden").first, 403);
    EXPECT_EQ(ask("GET", "a.jpg", {}, 400).first, 403);
    EXPECT_EQ(ask("DELETE", "a.jpg").first, 405);
}
