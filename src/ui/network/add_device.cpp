#include "ui/network/add_device.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/view.h"
#include "ui/network/qr_view.h"
#include "ui/shop/allowed.h"

#include <QDebug>
#include <QTimer>

namespace {

constexpr int minutesValid = 10;

Task<std::optional<JoinInvite>> invitation() {
    try {
        co_return co_await shopLink->addDevice();
    } catch (const std::exception& error) {
        qWarning() << "shop link: no invitation:" << error.what();
    }
    snack(tr("Couldn't get ready for other devices. Restart the app and try again."));
    co_return std::nullopt;
}

class InviteDialog : public View {
public:
    InviteDialog(Leave leave, JoinInvite invite)
        : leave(std::move(leave))
        , invite(std::move(invite)) {
        follow(*shopLink, [this] {
            // The one that was invited is in: there is nothing left to show here.
            if (shopLink->devices().size() > devices) return this->leave();
            refresh();
        });
        life.setSingleShot(true);
        life.callOnTimeout([this] { refresh(); });
        life.start(std::chrono::minutes(minutesValid));
    }

private:
    Element build() override {
        const bool spent = shopLink->view().inviteSpent, expired = !life.isActive();
        return dialogPanel({.title = tr("Add a device"),
                            .body = spent || expired ? ended(spent) : code(),
                            .actions = {filledButton(tr("Done"), leave)},
                            .width = 380});
    }
    Element code() const {
        const QString digits = invite.code.left(3) + ' ' + invite.code.mid(3);
        return column({qrView(invite.toQr(), 220),
                       text(digits).font(34, theme::bold, 3).align(Qt::AlignHCenter).name("join-code"),
                       caption(tr("Valid for {n} minutes", {{"n", minutesValid}})).align(Qt::AlignHCenter),
                       text(tr("On the new device, tap Join my shop and scan this code, or type the 6 "
                               "digits."))
                           .align(Qt::AlignHCenter)})
            .gap(14)
            .across(Across::center);
    }
    Element ended(bool spent) {
        return column({icon("block", 40, theme::error),
                       text(spent ? tr("This code was used too many times. Make a new one.")
                                  : tr("This code no longer works. Make a new one."))
                           .align(Qt::AlignHCenter),
                       outlinedButton(tr("Make a new code"), [this] { start(renew()); }).enabled(!busy)})
            .gap(16)
            .across(Across::center);
    }
    Task<> renew() {
        busy = true;
        refresh();
        const auto made = co_await shown(invitation());
        busy = false;
        if (made) {
            invite = *made;
            life.start();
        }
        refresh();
    }

    const Leave leave;
    JoinInvite invite;
    const size_t devices = shopLink->devices().size();
    bool busy = false;
    QTimer life; // of the code
};

} // namespace

Task<> addDevice() {
    if (!shopLink || !mayChangeData()) co_return;
    if (shopLink->view().role == LinkRole::solo) {
        const bool sure = co_await confirm(
            {.title = tr("Add a device"),
             .message = tr("This computer becomes the main computer for your shop. Other devices will use "
                           "its data.")});
        if (!sure || !shopLink) co_return;
    }
    const auto invite = co_await invitation();
    if (invite) openLayer([invite](Leave leave) { return view<InviteDialog>(leave, *invite); }, {});
}
