#include "ui/network/read_invite.h"
#include "l10n/l10n.h"
#include "ui/shared/scan_code.h"

#include <QRegularExpression>

Task<InviteRead> scanInvite() {
    const auto text = co_await scanCode({.title = tr("Scan the code on the main computer"),
                                         .hint = tr("Point the camera at the code on the main computer")});
    InviteRead read;
    if (!text) co_return read;
    read.invite = JoinInvite::fromQr(*text);
    if (!read.invite) read.problem = tr("This is not a shop code. Scan the code under Add a device.");
    co_return read;
}

InviteRead typedInvite(QString digits) {
    static const QRegularExpression blanks("\\s"), sixDigits("^[0-9]{6}\\z");
    digits.remove(blanks);
    if (sixDigits.match(digits).hasMatch()) return {.invite = JoinInvite::typed(digits)};
    return {.problem = tr("Type the 6 digits shown on the main computer.")};
}

QString reasonFor(JoinFailure why) {
    switch (why) {
    case JoinFailure::codeGone: return tr("This code no longer works. Ask for a new one.");
    case JoinFailure::denied: return tr("The owner said no.");
    case JoinFailure::unreachable:
        return tr("Couldn't find the main computer. Make sure both are on the same Wi-Fi.");
    case JoinFailure::cancelled: break;
    }
    return {};
}
