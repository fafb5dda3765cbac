#include "network/socket_wire.h"

using namespace std::chrono_literals;

namespace {
constexpr auto askEvery = 20s;
constexpr quint64 strangersMessage = 64 * 1024;
constexpr quint64 longestMessage = 1024ull * 1024 * 1024;
} // namespace

SocketWire::SocketWire(QWebSocket* taken)
    : socket(taken) {
    socket->setMaxAllowedIncomingFrameSize(strangersMessage);
    socket->setMaxAllowedIncomingMessageSize(strangersMessage);
    QObject::connect(socket, &QWebSocket::pong, &asking, [this] { unanswered = 0; });
    QObject::connect(&asking, &QTimer::timeout, [this] { ask(); });
    QObject::connect(socket, &QWebSocket::textFrameReceived, &asking, [this] {
        unanswered = 0;
        sincePart.start();
    });
    QObject::connect(socket, &QWebSocket::textMessageReceived, &asking, [this](const QString& text) {
        if (const auto tell = events.message) tell(text.toStdString());
    });
    const auto end = [this] {
        asking.stop();
        if (const Events last = std::exchange(events, {}); last.ended) last.ended();
    };
    QObject::connect(socket, &QWebSocket::disconnected, &asking, end, Qt::QueuedConnection);
    asking.start(askEvery);
}

SocketWire::~SocketWire() {
    if (!socket) return;
    socket->disconnect();
    // It still has to send what was given to it.
    QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
    if (socket->state() == QAbstractSocket::UnconnectedState)
        socket->deleteLater();
    else
        socket->close();
}

void SocketWire::send(std::string message) {
    if (socket) socket->sendTextMessage(QString::fromStdString(message));
}

void SocketWire::close() {
    if (socket) socket->close();
}

void SocketWire::trust() {
    if (!socket) return;
    socket->setMaxAllowedIncomingFrameSize(longestMessage);
    socket->setMaxAllowedIncomingMessageSize(longestMessage);
}

void SocketWire::ask() {
    if (!socket) return;
    // The answer comes after a long message, which a slow network is still taking.
    const qint64 left = socket->bytesToWrite();
    if (left < std::exchange(leftToSend, left)) unanswered = 0;
    if (++unanswered > 2)
        socket->abort();
    else
        socket->ping();
}
