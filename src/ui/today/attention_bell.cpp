#include "ui/today/attention_bell.h"
#include "data/store.h"
#include "data/today.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"

namespace {

struct Matter {
    int count;
    QString icon;
    QRgb color;
    QString words;
    Action open; // none for a page that this person can't open
};

std::vector<Matter> mattersNow() {
    const AttentionCounts now = attentionCounts(*store, Time::now());
    Action stock;
    if (canOpenPage(priceListPage)) stock = [] { openPage(priceListPage); };
    std::vector<Matter> all{
        {now.late, "event_busy", theme::error,
         trn(now.late, "1 job is past its promised date", "{n} jobs are past their promised date"),
         [] { openJobs(JobArrangement::schedule); }},
        {now.overdue, "receipt_long", theme::error,
         trn(now.overdue, "1 invoice is overdue", "{n} invoices are overdue"),
         [] { openJobs(JobFilter::unpaid); }},
        {now.lowStock, "inventory_2", theme::warning,
         trn(now.lowStock, "1 item is low on stock", "{n} items are low on stock"), stock},
        {now.quotes, "hourglass_top", theme::gold,
         trn(now.quotes, "1 quote is waiting for the customer", "{n} quotes are waiting for the customer"),
         [] { openJobs(JobFilter::approval); }},
        {now.overdrawn, "card_giftcard", theme::error,
         trn(now.overdrawn, "1 gift card has paid more than it held",
             "{n} gift cards have paid more than they held"),
         [] {
             if (const Ref<Job> job = jobOfOverdrawnCard(*store)) openJob(job->id, JobTab::money);
         }},
    };
    std::erase_if(all, [](const Matter& matter) { return matter.count == 0; });
    return all;
}

Element matterRow(const Matter& matter, const Leave& leave) {
    const bool leadsOn = bool(matter.open);
    const Element line = row({iconBadge(matter.icon, matter.color, 34), text(matter.words).grow(),
                              when(leadsOn, icon("chevron_right", 20, theme::secondary))});
    if (!leadsOn) return padded({0, 8, 0, 8}, line);
    return rowOf(line, [leave, open = matter.open] {
        leave();
        open();
    });
}

void showMatters() {
    const auto content = [](const Leave& leave) {
        Elements rows = each(mattersNow(), [&](const Matter& matter) { return matterRow(matter, leave); });
        if (rows.empty()) rows.push_back(text(tr("Nothing needs your attention.")).color(theme::secondary));
        return dialogPanel({.title = tr("Needs attention"),
                            .body = column(std::move(rows)),
                            .actions = {textButton(tr("Close"), leave)},
                            .width = 420});
    };
    openLayer(content, {});
}

// Hangs over the edge of what it stands on.
struct Badge {
    QString count;
    bool operator==(const Badge&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        if (count.isEmpty()) return;
        constexpr double height = 18, size = 11;
        const double width = std::max(height, widthOf(count, size, theme::bold) + 10.0);
        const QRectF place(in.right() + 3 - width, in.top() - 1, width, height);
        paintLook(painter, place, {.fill = theme::danger, .radius = height / 2});
        painter.setPen(Qt::white);
        painter.setFont(theme::font(size, theme::bold));
        painter.drawText(place, Qt::AlignCenter, count);
    }
};

} // namespace

AttentionBell::AttentionBell() {
    pause.setSingleShot(true);
    pause.callOnTimeout([this] { countAnew(); });
    follow(*store, [this] { pause.start(150); });
}

void AttentionBell::countAnew() {
    total.reset();
    refresh();
}

Element AttentionBell::build() {
    if (!total) total = attentionCounts(*store, Time::now()).total(); // looks at all jobs
    const QString shown = *total > 99 ? "99+" : *total ? QString::number(*total) : QString();
    const Look look{.fill = theme::surface, .border = theme::line, .radius = 23};
    Look hovered = look;
    hovered.fill = theme::raised;
    return press(stack({centered(icon("notifications_none", 22)), drawing(Badge{shown})}))
        .looks(look, hovered)
        .size(46, 46)
        .room(4)
        .label(shown.isEmpty() ? tr("Needs attention") : tr("Needs attention") + ": " + shown)
        .tip(tr("Needs attention"))
        .name("attention-bell")
        .onTap(showMatters);
}
