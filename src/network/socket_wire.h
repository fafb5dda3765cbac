#pragma once

#include "network/sealed_line.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <QWebSocket>
#include <functional>

// A message connection over a WebSocket. Both ends ask every 20 seconds whether the other is still there, so
// that a computer that lost its power isn't taken for present.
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
    void trust() override;
    // Part of a message came within this time: a whole shop may take minutes.
    bool isReceiving(std::chrono::milliseconds within) const {
        return sincePart.isValid() && !sincePart.hasExpired(within.count());
    }

private:
    void ask();

    QPointer<QWebSocket> socket;
    QTimer asking;
    int unanswered = 0;
    qint64 leftToSend = 0;
    QElapsedTimer sincePart;
    Events events;
};
