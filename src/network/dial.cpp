#include "network/dial.h"

using namespace std::chrono_literals;

Task<std::shared_ptr<SocketWire>> dial(QString host, int port, QString path) {
    const auto socket = new QWebSocket;
    const auto wire = std::make_shared<SocketWire>(socket);
    const Answer<bool> connected;
    QObject::connect(socket, &QWebSocket::connected, socket, [=] { connected.give(true); });
    QObject::connect(socket, &QWebSocket::disconnected, socket, [=] { connected.give(false); });
    QTimer::singleShot(5s, socket, [=] { connected.give(false); });
    QUrl url;
    url.setScheme("ws");
    url.setHost(host);
    url.setPort(port);
    url.setPath(path);
    socket->open(url);
    const bool answered = co_await connected;
    std::shared_ptr<SocketWire> opened = answered ? wire : nullptr;
    co_return opened;
}
