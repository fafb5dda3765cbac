#pragma once

#include "data/member_connection.h"
#include "network/change_watch.h"
#include "network/join_invite.h"
#include "network/member_link.h"

#include <QObject>

class SocketWire;

// An invitation of another shop, or of another main computer.
class WrongShop : public std::exception {};

// Keeps a member in touch with its main computer: finds it, connects, and tries again when the connection is
// lost.
class MemberClient : public QObject, public MemberConnection {
public:
    MemberClient(LinkedShop& shop, NetworkFiles& files, LinkState& state);
    ~MemberClient() override;

    void start(); // throws Refusal on a computer that is no member
    Task<> stop();
    MemberLink& link() { return exchange; }
    Task<> updateMain(JoinInvite invite); // the main computer has new addresses; throws WrongShop

    QString nextTempNumber() override { return QString::fromStdString(exchange.nextTempNumber()); }
    bool mainReachable() const override { return exchange.status() == LinkStatus::connected; }

    // Where the main computer was reached; empty while it isn't.
    struct Place {
        QString host;
        int port = 0;
    };
    Place mainPlace() const;

private:
    Task<> keepConnected();
    Task<SessionEnd> attempt();
    Task<SessionEnd> session(QString host, int port);
    void expectWelcome(std::weak_ptr<SocketWire> over);
    Answer<bool>::Wait pause(std::chrono::milliseconds time); // or until something wakes it
    Answer<bool>::Wait connectionEnds();
    void rememberPlace();

    LinkedShop& shop;
    LinkState& state;
    LinkStateFile stateFile;
    MemberLink exchange;
    Place place;
    std::shared_ptr<SocketWire> wire;
    std::optional<Answer<bool>> wake;
    bool running = false;
    Notifier::Subscription listening;
    std::unique_ptr<ChangeWatch> watch;
    Chain loop; // last, so that it goes first
};
