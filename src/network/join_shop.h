#pragma once

#include "network/join_invite.h"
#include "network/link_state.h"

#include <functional>

// Why a computer could not join a shop.
enum class JoinFailure { denied, codeGone, cancelled, unreachable };
class JoinError : public std::exception {
public:
    explicit JoinError(JoinFailure why)
        : why(why) {}
    const JoinFailure why;
};

// Ends an attempt to join that is under way.
class JoinCancel {
public:
    void cancel();
    bool cancelled() const { return isOver; }

private:
    friend class Joining;
    bool isOver = false;
    std::shared_ptr<class SocketWire> wire;
};

// Asks the main computer of the invitation to take this computer in, and waits for the owner there.
// `showDigits` gets the four digits that both computers show. Returns what this computer's state becomes;
// nothing is saved yet. Throws JoinError. The cancel signal must outlive the task.
Task<LinkState> joinShop(JoinInvite invite, QString deviceName, LinkState before, JoinCancel& cancel,
                         std::function<void(QString)> showDigits);
