#include "ui/frame/clock_button.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/messages.h"
#include "ui/kit/view.h"

namespace {

class ClockButton : public View {
public:
    explicit ClockButton(bool toolbar)
        : toolbar(toolbar) {
        follow(*store);
    }

private:
    Element build() override {
        const auto open = store->openTimeEntry(store->actor());
        const QString label =
            open ? tr("Clock out · {hours}", {{"hours", fmtHours(open->duration())}}) : tr("Clock in");
        const QRgb ink = open ? theme::white : theme::secondary;
        const Look look{.border = open ? theme::at(0.6, theme::good) : theme::line, .radius = 17};
        Look hovered = look;
        hovered.fill = theme::raised;
        const auto button = press(row({icon(open ? "timer" : "play_arrow", 18, open ? theme::good : ink),
                                       text(label).font(13).color(ink).cut()})
                                      .gap(8)
                                      .along(Along::center))
                                .looks(look, hovered)
                                .padding(14, 0)
                                .height(34)
                                .name("clock-button")
                                .onTap([this] { return turn(); });
        return toolbar ? Element(button) : padded({0, 0, 0, 10}, button);
    }

    Task<> turn() {
        const QString person = store->actor();
        const auto open = store->openTimeEntry(person);
        if (!open) {
            edit([&](AppStore& shop) { shop.clockIn(person); });
            snack(tr("{person} clocked in", {{"person", person}}));
            co_return;
        }
        const QString hours = fmtHours(open->duration());
        const bool yes = co_await shown(confirm({.title = tr("Clock out?"),
                                                 .message = tr("This ends the shift for {person} ({hours}).",
                                                               {{"person", person}, {"hours", hours}}),
                                                 .confirmLabel = tr("Clock out")}));
        if (!yes) co_return;
        if (const auto closed = edit([&](AppStore& shop) { return shop.clockOut(person); }))
            snack(tr("{person} clocked out ({hours})",
                     {{"person", person}, {"hours", fmtHours(closed->duration())}}));
    }

    const bool toolbar;
    EachMinute minute{[this] { refresh(); }}; // the running hours move on
};

} // namespace

Element clockButton(bool toolbar) {
    const bool shown = store->settings.timeClock && !store->actor().isEmpty();
    return when(shown, [&] { return view<ClockButton>(toolbar); });
}
