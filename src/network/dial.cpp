#include "network/dial.h"

#include <QCoreApplication>

using namespace std::chrono_literals;

// The application keeps the socket until it is known who wants it.
static Answer<bool>::Wait connected(QWebSocket* socket, const QUrl& url) {
    const Answer<bool> answer;
    QObject::connect(socket, &QWebSocket::connected, socket, [=] { answer.give(true); });
    QObject::connect(socket, &QWebSocket::disconnected, socket, [=] { answer.give(false); });
    QTimer::singleShot(5s, socket, [=] { answer.give(false); });
    socket->open(url);
    return answer;
}

Task<std::shared_ptr<SocketWire>> dial(QString host, int port, QString path) {
    QUrl url;
    url.setScheme("ws");
    url.setHost(host);
    url.setPort(port);
    url.setPath(path);
    const QPointer<QWebSocket> socket =
        new QWebSocket(QString(), QWebSocketProtocol::VersionLatest, QCoreApplication::instance());
    const bool answered = co_await connected(socket, url);
    std::shared_ptr<SocketWire> opened;
    // It may have ended since, which nobody would hear of any more.
    if (answered && socket->state() == QAbstractSocket::ConnectedState) {
        socket->setParent(nullptr);
        opened = std::make_shared<SocketWire>(socket);
    } else
        socket->deleteLater();
    co_return opened;
}
