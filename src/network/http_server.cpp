#include "network/http_server.h"

#include "util/errors.h"

#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QWebSocket>
#include <QWebSocketServer>
#include <numeric>

using namespace std::chrono_literals;

namespace {

constexpr qint64 longestHead = 16 * 1024;
// Each takes one of the few files that a program may have open, and the shop's data needs some.
constexpr int mostConnections = 150, mostFromOne = 30;
constexpr auto patience = 60s; // for the head, then for each part of the body

const char* reasonOf(int status) {
    switch (status) {
    case 200: return "OK";
    case 403: return "Forbidden";
    case 404: return "Not Found";
    case 405: return "Method Not Allowed";
    case 409: return "Conflict";
    case 413: return "Content Too Large";
    default: return status < 500 ? "Bad Request" : "Internal Server Error";
    }
}

// None when it is no request.
std::optional<HttpRequest> parse(const QByteArray& head) {
    const auto lines = head.split('\n');
    const auto first = lines[0].trimmed().split(' ');
    if (first.size() != 3 || !first[1].startsWith('/') || !first[2].startsWith("HTTP/1.")) return {};
    HttpRequest request{.method = first[0].toUpper(), .path = first[1].split('?')[0]};
    for (const auto& line : lines.mid(1)) {
        const auto colon = line.indexOf(':');
        if (colon > 0) request.headers[line.left(colon).trimmed().toLower()] = line.mid(colon + 1).trimmed();
    }
    return request;
}

} // namespace

struct HttpServer::Connection {
    QPointer<QTcpSocket> socket;
    HttpRequest request;
    bool hasHead = false, hasBody = false;
    qint64 length = 0;
    QPointer<QTimer> patient;
};

HttpServer::HttpServer(Routes routes)
    : routes(std::move(routes))
    , server(std::make_unique<QTcpServer>())
    , sockets(std::make_unique<QWebSocketServer>(QString(), QWebSocketServer::NonSecureMode)) {
    connect(server.get(), &QTcpServer::newConnection, this, [this] {
        while (auto* socket = server->nextPendingConnection()) accept(socket);
    });
    connect(sockets.get(), &QWebSocketServer::newConnection, this, [this] {
        while (auto* socket = sockets->nextPendingConnection()) {
            socket->setParent(nullptr);
            this->routes.socket(socket);
        }
    });
}

HttpServer::~HttpServer() = default;

void HttpServer::listen(quint16 port, int tries) {
    for (int i = 0; i < (port ? tries : 1); ++i)
        if (server->listen(QHostAddress::AnyIPv4, quint16(port ? port + i : 0))) return;
    throw ConnectionError(server->errorString());
}

quint16 HttpServer::port() const { return server->serverPort(); }

bool HttpServer::hasRoomFor(QTcpSocket* socket) {
    const QString from = socket->peerAddress().toString();
    const auto all = std::accumulate(open.cbegin(), open.cend(), 0);
    if (all >= mostConnections || open.value(from) >= mostFromOne) return false;
    ++open[from];
    connect(new QObject(socket), &QObject::destroyed, this, [this, from] {
        if (!--open[from]) open.remove(from);
    });
    return true;
}

void HttpServer::accept(QTcpSocket* socket) {
    if (!hasRoomFor(socket)) {
        delete socket;
        return;
    }
    const auto connection = std::make_shared<Connection>();
    connection->socket = socket;
    connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    connect(socket, &QTcpSocket::readyRead, this, [this, connection] { read(connection); });
    connection->patient = new QTimer(socket);
    connect(connection->patient, &QTimer::timeout, socket, [socket, connection] {
        if (!connection->hasBody) socket->abort();
    });
    connection->patient->start(patience);
}

void HttpServer::read(const std::shared_ptr<Connection>& connection) {
    QTcpSocket* const socket = connection->socket;
    if (!socket || connection->hasBody || (!connection->hasHead && !readHead(*connection))) return;
    QByteArray& body = connection->request.body;
    body += socket->read(connection->length - body.size());
    connection->patient->start();
    if (body.size() < connection->length) return;
    connection->hasBody = true;
    reply(connection);
}

bool HttpServer::readHead(Connection& connection) {
    QTcpSocket* const socket = connection.socket;
    // Only looked at: a WebSocket's own server reads it again.
    const QByteArray start = socket->peek(longestHead);
    const auto end = start.indexOf("\r\n\r\n");
    if (end < 0) {
        if (start.size() >= longestHead) socket->abort();
        return false;
    }
    const auto refuse = [&](const HttpAnswer& answer) {
        connection.hasBody = true;
        send(socket, answer);
        return false;
    };
    auto request = parse(start.left(end));
    if (!request) return refuse({400});
    if (request->headers["upgrade"].toLower() == "websocket" && routes.isSocket(request->path)) {
        connection.hasBody = true;
        socket->disconnect();
        sockets->handleConnection(socket);
        return false;
    }
    socket->read(end + 4);
    connection.request = std::move(*request);
    connection.length = connection.request.headers["content-length"].toLongLong();
    const auto admitted = routes.admit(connection.request);
    if (const auto* answer = std::get_if<HttpAnswer>(&admitted)) return refuse(*answer);
    if (connection.length < 0 || connection.length > std::get<qint64>(admitted)) return refuse({413});
    connection.hasHead = true;
    return true;
}

Task<> HttpServer::reply(std::shared_ptr<Connection> connection) {
    HttpAnswer answer{500};
    try {
        answer = co_await routes.answer(std::move(connection->request));
    } catch (const std::exception&) {
    }
    if (connection->socket) send(connection->socket, answer);
}

void HttpServer::send(QTcpSocket* socket, const HttpAnswer& answer) {
    QByteArray head = "HTTP/1.1 " + QByteArray::number(answer.status) + ' ' + reasonOf(answer.status) +
                      "\r\nConnection: close\r\nContent-Length: " + QByteArray::number(answer.body.size()) +
                      "\r\n";
    if (!answer.type.isEmpty()) head += "Content-Type: " + answer.type + "\r\n";
    for (auto it = answer.headers.begin(); it != answer.headers.end(); ++it)
        head += it.key() + ": " + it.value() + "\r\n";
    socket->write(head + "\r\n");
    socket->write(answer.body);
    socket->disconnectFromHost(); // after all is written
}
