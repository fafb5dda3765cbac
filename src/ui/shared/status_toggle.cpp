#include "ui/shared/status_toggle.h"
#include "ui/kit/in_place.h"
#include "ui/shared/looks.h"

Element statusToggle(CheckStatus current, std::function<void(CheckStatus)> change) {
    return inPlace([=](const Place& place) {
        constexpr std::pair<CheckStatus, const char*> all[]{{CheckStatus::pass, trLater("Pass")},
                                                            {CheckStatus::warn, trLater("Warn")},
                                                            {CheckStatus::fail, trLater("Fail")},
                                                            {CheckStatus::notTested, trLater("N/T")}};
        int widest = theme::scaled(24); // they line up down the page
        for (const auto& [status, label] : all)
            widest = std::max(widest, widthOf(tr(label), 12, theme::bold));
        return wrap(each(all,
                         [&](const auto& one) {
                             const auto [status, label] = one;
                             const bool chosen = status == current;
                             const QRgb color = checkColor(status);
                             return press(
                                        text(tr(label))
                                            .font(12, chosen ? theme::bold : theme::regular)
                                            .align(Qt::AlignHCenter)
                                            .color(chosen ? mix(color, theme::white, 0.2) : theme::secondary))
                                 .look({.fill = chosen ? theme::at(0.2, color) : 0,
                                        .border = chosen ? color : theme::line,
                                        .radius = 8})

                                 .padding(8, place.isWide() ? 6 : 14)
                                 .width(widest + 16)
                                 .tip(labelOf(status))
                                 .role(Role::radio, chosen)
                                 .onTap([change, status = status] { change(status); });
                         }))
            .gap(4, 4);
    });
}
