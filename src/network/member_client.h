#pragma once

#include "network/join_invite.h"
#include "network/member_link.h"

#include <QObject>

class SocketWire;

// An invitation of another shop, or of another main computer.
class WrongShop : public std::exception {};

// Keeps a member in touch with its main computer: finds it, connects, and tries again when the connection is
// lost.
class MemberClient : public QObject {
public:
    MemberClient(LinkedShop& shop, NetworkFiles& files, LinkState& state);
    ~MemberClient() override;

    void start(); // throws Refusal on a computer that is no member
    Task<> stop();
    MemberLink& link() { return exchange; }
    Task<> updateMain(JoinInvite invite); // the main computer has new addresses; throws WrongShop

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
    Task<> pause(std::chrono::milliseconds time);
    void rememberPlace();

    LinkState& state;
    LinkStateFile stateFile;
    MemberLink exchange;
    Place place;
    std::shared_ptr<SocketWire> wire;
    std::optional<Answer<bool>> wake;
    bool running = false;
    Notifier::Subscription listening;
    Chain loop; // last, so that it goes first
};
