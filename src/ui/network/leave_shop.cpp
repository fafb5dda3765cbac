#include "ui/network/leave_shop.h"
#include "data/store.h"
#include "network/shop_link.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"

static Task<> leaveShop() {
    const bool sure = co_await confirm(
        {.title = tr("Leave this shop?"),
         .message = store->dataWasLost()
                        ? tr("Only for when the main computer is gone for good. This device doesn't have the "
                             "shop's data: restore a backup afterwards, or join a new main computer.")
                        : tr("Only for when the main computer is gone for good. The shop's data stays on "
                             "this device, and a backup of it is saved first. Changes that haven't been sent "
                             "yet stay on this device only, and the other devices aren't told.\n\nAfterwards "
                             "this device can join a new main computer or become it."),
         .confirmLabel = tr("Leave"),
         .destructive = true});
    if (!sure || !shopLink) co_return;
    QString said;
    try {
        snack(tr("Saving a safety copy…"));
        const bool left = co_await shopLink->leave();
        said = left ? tr("This device works on its own now.")
                    : tr("The main computer is back. This device stays in the shop.");
    } catch (const std::exception&) {
        said = tr("This device stays in the shop: {reason}",
                  {{"reason", friendlyError(std::current_exception())}});
    }
    snack(said);
}

std::optional<Element> leaveShopButton() {
    const auto& now = shopLink->view();
    const auto gone = {LinkStatus::mainOff, LinkStatus::needsCode, LinkStatus::otherMain};
    if (now.role != LinkRole::member || !now.connection || !std::ranges::count(gone, *now.connection))
        return {};
    return outlinedButton(tr("Leave this shop"), leaveShop);
}
