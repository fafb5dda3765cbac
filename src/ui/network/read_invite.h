#pragma once

#include "network/join_invite.h"
#include "network/join_shop.h"

// An invitation as the main computer shows it, read from its screen or typed; else what is wrong with it.
struct InviteRead {
    std::optional<JoinInvite> invite;
    QString problem;
};
Task<InviteRead> scanInvite(); // both stay empty when nothing was scanned
InviteRead typedInvite(QString digits);

QString reasonFor(JoinFailure why);
