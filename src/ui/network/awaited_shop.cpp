#include "ui/network/awaited_shop.h"
#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/kit/progress.h"
#include "ui/kit/view.h"
#include "ui/network/leave_shop.h"
#include "ui/network/link_dot.h"

namespace {

class AwaitedShop : public View {
public:
    AwaitedShop() {
        if (shopLink) follow(*shopLink);
        follow(*store);
    }

private:
    Element build() override {
        Elements all{row({spinner(36)}).along(Along::center), heading(tr("Waiting for the shop's data"))
                                                                  .font(20, theme::semibold, -0.3)
                                                                  .align(Qt::AlignHCenter)};
        if (const QString problem = store->lastError(); !problem.isEmpty())
            all.push_back(text(problem).align(Qt::AlignHCenter));
        all.push_back(text(tr("The main computer sends it to this device by itself. Make sure that it is on "
                              "and both are on the same Wi-Fi."))
                          .color(theme::secondary)
                          .align(Qt::AlignHCenter));
        if (const auto dot = connection())
            all.push_back(row({dotOf(dot->color, 10), text(dot->text)}).gap(10).along(Along::center));
        if (shopLink && shopLink->view().connection == LinkStatus::needsCode)
            all.push_back(row({statusDot(true)}).along(Along::center)); // leads to where the code is typed
        if (auto leave = shopLink ? leaveShopButton() : std::nullopt)
            all.push_back(row({std::move(*leave)}).along(Along::center));
        return centered(column(std::move(all)).gap(16).upTo(440)).padding(20, 36);
    }
    // Before anybody was asked there is nothing to tell.
    static std::optional<LinkDot> connection() {
        if (!shopLink || shopLink->view().connection == LinkStatus::offline) return {};
        return linkDot(shopLink->view());
    }
};

} // namespace

Element awaitedShop() { return view<AwaitedShop>(); }
