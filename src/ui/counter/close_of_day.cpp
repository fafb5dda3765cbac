#include "ui/counter/close_of_day.h"
#include "data/edit.h"
#include "data/records.h"
#include "data/takings.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "ui/counter/panels.h"
#include "ui/documents/sale_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/panel.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/view.h"
#include "ui/shop/allowed.h"
#include "util/money.h"

namespace {

constexpr double sameCash = 0.005;

class CloseDayDialog : public View {
public:
    explicit CloseDayDialog(LeaveWith<QString> leave)
        : leave(std::move(leave)) {
        follow(*store);
    }

private:
    Element build() override {
        const DayTakings taken = takings(*store, day);
        return dialogPanel({.title = tr("Close the day"),
                            .body = column({whichDay(), closedBefore(), received(taken), drawer(taken),
                                            field(tr("Note (optional)"), note).onSubmit([this] { close(); })})
                                        .gap(18),
                            .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                                        filledButton(
                                            tr("Close and print"), [this] { close(); }, "print")},
                            .width = 440});
    }

    Element whichDay() {
        return row({text(fmtDate(day)).font(16, theme::semibold).grow(),
                    flush(textButton(
                              tr("Other day"), [this] { start(otherDay()); }, "event"))
                        .height(28)
                        .room(8)});
    }
    Task<> otherDay() {
        const auto picked = co_await shown(pickDate({.title = tr("Close the day"),
                                                     .start = day.date(),
                                                     .first = QDate(2000, 1, 1),
                                                     .last = Time::now().date()}));
        if (!picked) co_return;
        day = Time::local(picked->year(), picked->month(), picked->day());
        refresh();
    }
    Element closedBefore() {
        const Ref<CashUp> before = store->cashUpFor(day);
        if (!before) return {};
        return text(tr("Already closed at {time}. Closing again adds a new day report.",
                       {{"time", fmtTime(before->at)}}))
            .font(13)
            .color(theme::amber);
    }

    static Element part(const QString& words) {
        return heading(words).font(12.5, theme::semibold).color(theme::secondary);
    }
    static Element amount(const QString& label, double money, bool bold = false) {
        const int weight = bold ? theme::semibold : theme::regular, size = bold ? 16 : 14;
        return row({text(label).font(size, weight).cut().grow(), text(fmtMoney(money)).font(size, weight)});
    }

    static Element received(const DayTakings& taken) {
        std::vector<std::pair<QString, double>> methods;
        for (const auto& [method, money] : taken.byMethod) methods.push_back({method, money});
        std::ranges::stable_sort(methods, std::greater(), [](const auto& one) { return one.second; });
        Elements all{part(tr("Received\4money"))};
        for (const auto& [method, money] : methods) all.push_back(amount(method, money));
        if (methods.empty()) all.push_back(caption(tr("Nothing received on this day.")));
        all.push_back(padded({0, 4, 0, 4}, hairline()));
        all.push_back(amount(tr("Total"), taken.total(), true));

        QStringList counts{trn(double(taken.sales.size()), "1 counter sale", "{n} counter sales"),
                           trn(taken.paymentsCount, "1 repair payment", "{n} repair payments")};
        if (const int refunded = taken.voided + int(taken.refunds.size()) + taken.paymentsBack)
            counts << trn(refunded, "1 refunded", "{n} refunded");
        all.push_back(caption(counts.join(" · ")));
        return column(std::move(all)).gap(5);
    }

    Element drawer(const DayTakings& taken) {
        const double inDrawer = taken.inDrawer(store->settings.cashFloat);
        Elements all{part(tr("Cash drawer ({method})", {{"method", store->settings.cashMethod}})),
                     amount(tr("Float"), store->settings.cashFloat), amount(tr("Cash taken"), taken.cash)};
        if (taken.paidOut > moneyTolerance) all.push_back(amount(tr("Paid out (purchases)"), -taken.paidOut));
        all.push_back(amount(tr("Expected in drawer"), inDrawer, true));
        return column(
            {column(std::move(all)).gap(5), space(16),
             field(tr("Cash counted ({currency})", {{"currency", store->settings.currency}}), counted)
                 .large()
                 .autofocus()
                 .onChange([this](const QString&) { refresh(); })
                 .onSubmit([this] { close(); }),
             padded({14, 8, 0, 0}, difference(inDrawer))});
    }
    // The same height whatever it says, so that nothing moves while somebody types.
    Element difference(double inDrawer) {
        const double over = parseNum(counted.text()) - inDrawer;
        const Params by{{"amount", fmtMoney(std::abs(over))}};
        const bool correct = std::abs(over) < sameCash;
        Text words = counted.isBlank() ? caption(tr("Leave empty if you do not count cash"))
                                       : text(correct    ? tr("Correct")
                                              : over > 0 ? tr("Over by {amount}", by)
                                                         : tr("Short by {amount}", by))
                                             .font(20, theme::semibold)
                                             .lineHeight(1.3)
                                             .says(Says::news)
                                             .color(correct ? theme::paleMint : theme::amber);
        return words.minHeight(theme::scaled(26));
    }

    void close() {
        if (!mainReachable()) return leave();
        const auto cash = counted.isBlank() ? std::nullopt : std::optional(parseNum(counted.text()));
        const Ref<CashUp> closed =
            edit([&](AppStore& shop) { return shop.closeDay(day, cash, note.trimmed()); },
                 {.needs = Permission::refunds});
        leave(closed->id);
    }

    const LeaveWith<QString> leave;
    Time day = Time::now();
    FieldText counted, note;
};

} // namespace

Task<> showCloseDay() {
    if (!allowed(Permission::refunds) || !mainReachable()) co_return;
    const auto closed =
        co_await ask<QString>([](const LeaveWith<QString>& leave) { return view<CloseDayDialog>(leave); });
    if (closed) co_await printDayReport(*closed);
}

// --- The reports of the last days ---

static Element dayRow(const CashUp& day) {
    QString drawer = tr("Cash not counted");
    QRgb color = theme::secondary;
    if (day.countedCash) {
        const double over = *day.countedCash - day.expectedCash;
        const Params by{{"amount", fmtMoney(std::abs(over))}};
        const bool correct = std::abs(over) < sameCash;
        drawer = correct    ? tr("Cash correct")
                 : over > 0 ? tr("Cash over by {amount}", by)
                            : tr("Cash short by {amount}", by);
        if (!correct) color = theme::amber;
    }
    return row({column({text(fmtDate(day.day) + " · " + fmtMoney(day.total())).weight(theme::semibold).cut(),
                        caption(drawer).color(color).cut()})
                    .grow(),
                iconButton(
                    "print", tr("Print"), [id = day.id] { return printDayReport(id); },
                    theme::at(0.6, theme::white))})
        .padding({0, 6, -10, 6})
        .minHeight(56)
        .key(day.id);
}

Element dayReports() {
    constexpr size_t shown = 14;
    Records<CashUp> days = newestFirst(store->cashUps, &CashUp::at);
    if (days.empty()) return {};
    if (days.size() > shown) days.resize(shown);
    Elements all{title(tr("Day reports")), space(4)};
    for (const Ref<CashUp>& day : days) all.push_back(dayRow(*day));
    return panel(column(std::move(all))).padding(22, 20);
}
