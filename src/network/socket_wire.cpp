#include "network/socket_wire.h"

using namespace std::chrono_literals;

namespace {
constexpr auto askEvery = 20s, askWhenClosing = 2s;
constexpr quint64 strangersMessage = 64 * 1024;
constexpr quint64 longestMessage = 1024ull * 1024 * 1024;
constexpr size_t pieceSize = 256 * 1024;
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
    QObject::connect(socket, &QWebSocket::textMessageReceived, &asking,
                     [this](const QString& text) { received(text.toStdString()); });
    QObject::connect(socket, &QWebSocket::bytesWritten, &asking, [this] {
        if (!leaving.empty()) next.start(0);
    });
    next.setSingleShot(true);
    next.callOnTimeout([this] { sendOn(); });
    const auto end = [this] {
        asking.stop();
        if (const Events last = std::exchange(events, {}); last.ended) last.ended();
    };
    QObject::connect(socket, &QWebSocket::disconnected, &asking, end, Qt::QueuedConnection);
    asking.start(askEvery);
}

SocketWire::~SocketWire() {
    if (!socket) return;
    while (!leaving.empty()) sendPiece();
    socket->disconnect();
    // It still has to send what was given to it.
    QObject::connect(socket, &QWebSocket::disconnected, socket, &QObject::deleteLater);
    if (socket->state() == QAbstractSocket::UnconnectedState)
        socket->deleteLater();
    else
        socket->close();
}

void SocketWire::send(std::string message) {
    if (!socket || closing) return;
    leaving.push_back(std::move(message));
    if (leaving.size() == 1) sendOn();
}

// The socket says when it has written some and takes more.
void SocketWire::sendOn() {
    if (!socket) return;
    const auto takesMore = [this] { return !leaving.empty() && socket->bytesToWrite() < qint64(pieceSize); };
    if (takesMore()) sendPiece();
    if (takesMore()) next.start(0);
    if (closing && leaving.empty()) socket->close();
}

void SocketWire::sendPiece() {
    const std::string& message = leaving.front();
    if (!takesPieces || message.size() <= pieceSize) {
        socket->sendTextMessage(QString::fromStdString(message));
        sent = message.size();
    } else {
        const std::string_view piece = std::string_view(message).substr(sent, pieceSize);
        sent += piece.size();
        const std::string head = '+' + std::to_string(message.size() - sent) + ':';
        socket->sendTextMessage(QString::fromStdString(head + std::string(piece)));
    }
    if (sent < message.size()) return;
    leaving.pop_front();
    sent = 0;
}

void SocketWire::received(std::string text) {
    if (text.starts_with('+')) {
        const size_t colon = text.find(':');
        const auto more = QByteArray::fromStdString(text.substr(1, colon - 1)).toULongLong();
        const quint64 most = isTrusted ? longestMessage : strangersMessage;
        if (colon == text.npos || more > most || arriving.size() + text.size() + more > most) {
            socket->abort();
            return;
        }
        if (arriving.empty()) arriving.reserve(text.size() + more);
        arriving.append(text, colon + 1);
        if (more) return;
        text = std::exchange(arriving, {});
    }
    if (const auto tell = events.message) tell(std::move(text));
}

void SocketWire::close() {
    closing = true;
    // Somebody waits for the end, and the other computer may be asleep.
    unanswered = 0;
    asking.start(askWhenClosing);
    sendOn();
}

void SocketWire::trust(bool inPieces) {
    isTrusted = true;
    takesPieces = inPieces;
    if (!socket) return;
    socket->setMaxAllowedIncomingFrameSize(longestMessage);
    socket->setMaxAllowedIncomingMessageSize(longestMessage);
}

void SocketWire::ask() {
    if (!socket) return;
    // The answer comes after a long message, which a slow network is still taking.
    qint64 left = socket->bytesToWrite() - qint64(sent);
    for (const auto& message : leaving) left += qint64(message.size());
    if (left < std::exchange(leftToSend, left)) unanswered = 0;
    if (++unanswered > 2)
        socket->abort();
    else
        socket->ping();
}
