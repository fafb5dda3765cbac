#include "ui/network/customer_screens.h"
#include "data/edit.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/selectable.h"
#include "ui/network/qr_view.h"

static Element screenAt(const QString& title, const QString& address) {
    return row({qrView(address, 110),
                column({text(title).weight(theme::semibold), selectable(address).font(13)}).gap(4).grow()})
        .gap(16);
}

void showCustomerScreens() {
    const auto shop = shopLink ? shopLink->address() : std::nullopt;
    if (!shop) return snack(tr("The shop network is not running yet."));
    const QString token = edit([](AppStore& store) { return store.ensureDisplayToken(); });
    openLayer(
        [pages = *shop + "/d/" + token](const Leave& leave) {
            return dialogPanel(
                {.title = tr("Screens for customers"),
                 .body = column({screenAt(tr("Pickup board"), pages + "/board"),
                                 screenAt(tr("Counter screen"), pages + "/screen"),
                                 screenAt(tr("Self check-in"), pages + "/checkin"),
                                 caption(tr("Keep these addresses inside the shop. Anyone with one can see "
                                            "the screen or send a check-in."))})
                             .gap(10),
                 .actions = {filledButton(tr("Close"), leave)},
                 .width = 520});
        },
        {});
}
