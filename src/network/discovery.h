#pragma once

#include "util/task.h"

#include <QHostAddress>
#include <QUdpSocket>
#include <functional>

// How the computers of a shop find one another: short words, shouted to the whole local network.
inline constexpr quint16 discoveryPort = 47810;

struct FoundMain {
    QString shopId, address;
    int port = 0;
};
// Asks with one question and takes the first answer of the shop (any shop when empty) within the time.
Task<std::optional<FoundMain>> findMain(QByteArray question, QString shopId, std::chrono::milliseconds wait);
inline QByteArray whereIs(const QString& shopId) { return "QM-WHERE " + shopId.toUtf8(); }
inline QByteArray whoseCodeIs(const QString& code) { return "QM-WHERE-CODE " + code.toUtf8(); }

// IPv4, of all interfaces that reach other computers. Tests may have their own.
extern QStringList (*ownAddresses)();

// The main computer's side: answers, and notices another main computer of the same shop.
class DiscoveryAnswers : public QObject {
public:
    struct Shop {
        QString id, instance;
        int port = 0;
        std::function<bool(const QByteArray&)> knowsCode;
        std::function<void()> otherMainHeard;
    };
    explicit DiscoveryAnswers(Shop shop);
    void ask(); // reaches this computer too

private:
    void hear(const QByteArray& text, const QHostAddress& from, quint16 port);

    Shop shop;
    QUdpSocket socket;
};
