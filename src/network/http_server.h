#pragma once

#include "util/task.h"

#include <QHash>
#include <QObject>
#include <functional>
#include <memory>

class QTcpServer;
class QTcpSocket;
class QWebSocket;
class QWebSocketServer;

struct HttpRequest {
    QByteArray method, path;               // the path without its query, as it was sent
    QHash<QByteArray, QByteArray> headers; // names in lower case
    QByteArray body;
};

struct HttpAnswer {
    int status = 200;
    QByteArray type, body;
    QHash<QByteArray, QByteArray> headers = {};
};

// A small web server for the shop's own network: one request a connection, and WebSockets.
class HttpServer : public QObject {
public:
    struct Routes {
        // Before the body is read: how much of it may come, or an answer that needs none.
        std::function<std::variant<qint64, HttpAnswer>(const HttpRequest&)> admit;
        std::function<Task<HttpAnswer>(HttpRequest)> answer;
        std::function<bool(const QByteArray& path)> isSocket;
        std::function<void(QWebSocket*)> socket; // takes it
    };
    explicit HttpServer(Routes routes);
    ~HttpServer() override;

    // The first free port of so many from this one; 0 leaves the choice to the system. Throws
    // ConnectionError.
    void listen(quint16 port, int tries = 10);
    quint16 port() const;

private:
    struct Connection;
    void accept(QTcpSocket* socket);
    void read(const std::shared_ptr<Connection>& connection);
    bool readHead(Connection& connection);
    Task<> reply(std::shared_ptr<Connection> connection);
    static void send(QTcpSocket* socket, const HttpAnswer& answer);
    bool hasRoomFor(QTcpSocket* socket);

    Routes routes;
    QHash<QString, int> open; // connections by the other end's address, WebSockets too
    std::unique_ptr<QTcpServer> server;
    std::unique_ptr<QWebSocketServer> sockets;
};
