#include "data/store.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/pointer.h"
#include "ui/kit/progress.h"
#include "ui/kit/view.h"
#include "ui/shop/card.h"
#include "ui/today/area_chart.h"
#include "ui/today/cards.h"
#include "ui/today/goal_dialog.h"

#include <numeric>

namespace {

enum class Shown { money, repairs };

struct Money {
    QList<double> days, weekBefore;
    MonthGoal month; // looks at all jobs and sales
    Time now;
};

class MoneyCard : public View {
public:
    explicit MoneyCard(Money money)
        : money(std::move(money)) {}
    void update(Money newMoney) { money = std::move(newMoney); }

private:
    Element build() override {
        const bool repairs = shown == Shown::repairs;
        const QList<double> days = repairs ? repairsMadeReady(*store, money.now) : money.days;
        const QList<double> earlier =
            repairs ? repairsMadeReady(*store, money.now.plusDays(-7)) : money.weekBefore;
        return card(repairs ? tr("Repairs, last 14 days") : tr("Money in, last 14 days"), choice(),
                    {sum(days), space(10), chart(days, earlier), space(6), dates(), space(8), legend(),
                     padded({0, 14, 0, 12}, hairline()), goal()});
    }

    Element choice() {
        const Choices<Shown> both{{Shown::money, tr("Money in")}, {Shown::repairs, tr("Repairs")}};
        return segments(
            both, shown,
            [this](Shown wanted) {
                shown = wanted;
                pointedAt.reset();
                refresh();
            },
            SegmentStyle::small);
    }

    QString written(double value) const {
        return shown == Shown::repairs ? QString::number(std::lround(value)) : fmtMoney(value);
    }
    static bool isEmpty(const QList<double>& days) {
        return std::ranges::all_of(days, [](double value) { return value == 0; });
    }

    Element sum(const QList<double>& days) const {
        const double all = std::accumulate(days.begin(), days.end(), 0.0);
        const double best = std::max(0.0, *std::ranges::max_element(days));
        const Element bestDay = when(!isEmpty(days), [&] {
            return text(tr("Best day {amount}", {{"amount", written(best)}}))
                .font(12.5)
                .color(theme::secondary);
        });
        return wrap({text(written(all)).font(24, theme::semibold, -0.5).lineHeight(1.17), bestDay})
            .gap(8, 2)
            .along(Along::between);
    }

    static constexpr int beyond = 5; // the dots at both ends reach over the edges
    Element chart(const QList<double>& days, const QList<double>& earlier) {
        constexpr int height = 110;
        if (isEmpty(days) && isEmpty(earlier)) {
            const QString nothing =
                shown == Shown::repairs ? tr("No repairs made ready yet") : tr("No payments yet");
            return stack({drawing(AreaChart{days, earlier}).height(height),
                          centered(quietLine(nothing)).padding({0, 0, 0, 28})})
                .height(height);
        }
        const double top = std::max(*std::ranges::max_element(days), *std::ranges::max_element(earlier));
        AreaChart picture{days, earlier, written(std::max(0.0, top)), pointedAt};
        if (pointedAt) picture.tip = shortDay(dayOf(*pointedAt)) + " · " + written(days[*pointedAt]);
        const auto point = [this](std::optional<PointerAt> where) {
            std::optional<int> day;
            if (where)
                day = dayAt(where->at.x() - beyond, where->area.width() - 2 * beyond, int(money.days.size()));
            if (std::exchange(pointedAt, day) != day) refresh();
        };
        const Element area = pointerArea(padded({beyond, 0, beyond, 0}, drawing(picture).height(height)))
                                 .onHover(point)
                                 .onDown(point)
                                 .label(inWords(days))
                                 .name("money-chart");
        return padded({-beyond, 0, -beyond, 0}, area);
    }
    Time dayOf(int place) const { return money.now.plusDays(place - int(money.days.size()) + 1); }
    QString inWords(const QList<double>& days) const {
        QStringList all;
        for (int i = 0; i < days.size(); ++i)
            if (days[i] != 0) all << shortDay(dayOf(i)) + " " + written(days[i]);
        return all.join(", ");
    }

    Element dates() const {
        const auto day = [this](int place) {
            return text(shortDay(dayOf(place))).font(12).lineHeight(1.3).color(theme::secondary);
        };
        return row({day(0), fill(), day(7), fill(), day(13)}).gap(0);
    }

    static Element legend() {
        const auto entry = [](int thick, QRgb color, const QString& label) {
            return row({box({}).look({.fill = color, .radius = 1}).size(16, thick),
                        text(label).font(12).lineHeight(1.3).color(theme::secondary)})
                .gap(7);
        };
        return wrap(
                   {entry(3, theme::indigo, tr("These 14 days")), entry(1, 0x66FFFFFF, tr("A week earlier"))})
            .gap(17, 4);
    }

    Element goal() const {
        const MonthGoal& month = money.month;
        const bool set = month.goal > 0;
        const Element change = when(store->isOwner(), [&] {
            return linkAtEnd(set ? tr("Change") : tr("Set a goal"), [] { return showGoalDialog(); });
        });
        if (!set)
            return row(
                {caption(tr("Set a revenue goal for the month and watch the bar fill up.")).grow(), change});
        const QString percent = QString::number(std::lround(month.reached() * 100));
        return column({row({text(tr("Monthly goal")).weight(theme::semibold).grow(), change}),
                       progressBar(month.reached(), theme::indigo).height(8),
                       text(fmtMoney(month.revenue) + " · " +
                            tr("{pct}% of {goal}", {{"pct", percent}, {"goal", fmtMoney(month.goal)}}))
                           .font(12.5)
                           .color(theme::secondary)})
            .gap(6);
    }

    Money money;
    Shown shown = Shown::money;
    std::optional<int> pointedAt;
};

} // namespace

Element moneyCard(const TodayModel& today, Time now) {
    if (today.moneyDays.isEmpty()) return {}; // not for this person
    return view<MoneyCard>(Money{today.moneyDays, today.moneyWeekBefore, monthGoal(*store, now), now});
}
