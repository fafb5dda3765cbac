#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/kit/progress.h"
#include "ui/shared/looks.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"

namespace {

Element stageRow(const Stage& stage, int most) {
    const bool any = stage.count > 0;
    const QRgb color = stageColor(stage.status), ink = any ? theme::white : theme::secondary;
    const Element bar = any ? Element(progressBar(double(stage.count) / most, color).size(72, 8))
                            : Element(space(8).width(72));
    const auto count = text(QString::number(stage.count)).weight(any ? theme::semibold : theme::regular);
    return press(row({box({}).look({.fill = any ? color : 0x33FFFFFF, .radius = 4}).size(8, 8),
                      text(stage.label).color(ink).lineHeight(1.2).lines(2).grow(), bar,
                      Text(count).color(ink).align(Qt::AlignRight).minWidth(20)}))
        .look({.radius = 12})
        .reach(10)
        .minHeight(40)
        .onTap([status = stage.status] { openJobs(JobsInWork{.stage = status}); });
}

Element figure(const QString& value, const QString& caption, QRgb color = theme::white) {
    return column({text(value).font(20, theme::semibold, -0.3).lineHeight(1.3).color(color),
                   text(caption).font(12, theme::regular, -0.2).lineHeight(1.33).color(theme::secondary)})
        .grow();
}

} // namespace

Element stagesCard(const TodayModel& today) {
    int all = 0, most = 1;
    for (const Stage& stage : today.stages) all += stage.count, most = std::max(most, stage.count);
    Elements rows = each(today.stages, [&](const Stage& stage) { return stageRow(stage, most); });
    const auto average = today.avgDaysToReady;
    const QString days = average
                             ? tr("{n} days\4average", {{"n", fmtNumber(*average, *average < 10 ? 1 : 0)}})
                             : QStringLiteral("–");
    const int late = today.lateThisMonth;
    rows.push_back(padded({0, 12, 0, 16}, hairline()));
    rows.push_back(
        row({figure(days, tr("Check-in to ready, this month")),
             figure(QString::number(late), tr("Late repairs this month"), late ? theme::rose : theme::white)})
            .gap(8)
            .across(Across::start));
    return card(tr("Jobs by stage"), caption(tr("{n} in the shop", {{"n", all}})), std::move(rows));
}
