#pragma once

#include "network/sealed_line.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <QWebSocket>
#include <deque>
#include <functional>

// A message connection over a WebSocket. Both ends ask every 20 seconds whether the other is still there, so
// that a computer that lost its power isn't taken for present.
//
// A long message would hold up the interface at both ends, so it travels as several: each begins with a plus,
// how many bytes are still to come after it, and a colon.
class SocketWire : public Wire {
public:
    explicit SocketWire(QWebSocket* socket); // takes it
    ~SocketWire() override;

    // Kept until the connection has ended, so they may hold the wire itself.
    struct Events {
        std::function<void(std::string)> message;
        std::function<void()> ended; // once, never from within `close`
    };
    void listen(Events toTell) { events = std::move(toTell); }

    void send(std::string message) override;
    void close() override;
    void trust(bool takesPieces) override;
    // Part of a message came within this time: a whole shop may take minutes.
    bool isReceiving(std::chrono::milliseconds within) const {
        return sincePart.isValid() && !sincePart.hasExpired(within.count());
    }

private:
    void ask();
    void received(std::string text);
    void sendOn();
    void sendPiece();

    QPointer<QWebSocket> socket;
    QTimer asking;
    int unanswered = 0;
    qint64 leftToSend = 0;
    QElapsedTimer sincePart;
    bool isTrusted = false, takesPieces = false, closing = false;
    std::string arriving; // of a message in pieces
    std::deque<std::string> leaving;
    size_t sent = 0; // of the first one
    QTimer next;     // piece: whatever else happens has its turn between two
    Events events;
};
