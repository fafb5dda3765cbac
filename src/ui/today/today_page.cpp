#include "ui/today/today_page.h"
#include "data/store.h"
#include "data/today_prefs.h"
#include "models/format.h"
#include "network/shop_link.h"
#include "ui/kit/layout.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_header.h"
#include "ui/shop/bench_cards.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"
#include "ui/today/notices.h"
#include "ui/today/top.h"

TodayPage::TodayPage(Element news)
    : news(std::move(news)) {
    follow(*store);
    if (shopLink) follow(*shopLink);
}

Element TodayPage::build() {
    const Time now = Time::now();
    const TodayModel today = buildToday(*store, store->actor(), now, resolveTodayView(*store));
    readyJobs.clear();
    for (const ReadyTile& tile : today.readyTiles) readyJobs << tile.job->id;
    showsReadyCard = today.view != TodayView::bench;

    const Element title = when(isWide(), [&] { return pageHeader(tr("Today"), fmtDate(now)).inToolbar(); });
    const Element top = column({searchAndActions(isWide(), [this] { collect(); }), space(20),
                                greetingAndViews(now, today.view), space(18), headlineRow(today.headlines),
                                space(16), news, whatsNewNotice(), dataNotice()});
    // Beside each other only where large letters have room, too.
    const auto below = byWidth([=, this](int room) { return cards(today, now, room >= theme::scaled(780)); });
    return scroll(column({title, top, below}).padding(pagePadding())).with(scroller);
}

namespace {

constexpr int gap = 16;

// Each card takes some of twelve columns, so that the edges of all rows meet.
struct Cell {
    int columns;
    Element card;
};
Element cardRow(bool wide, std::vector<Cell> cells) {
    std::erase_if(cells, [](const Cell& cell) { return !cell.card; });
    if (cells.empty()) return {};
    if (!wide || cells.size() == 1)
        return column(each(cells, [](const Cell& cell) { return cell.card; })).gap(gap);
    // A column is as wide as it is with the gap after it; the last gap lies beyond the page.
    return row(each(cells,
                    [](const Cell& cell) {
                        return padded({0, 0, gap, 0}, cell.card).grow(cell.columns);
                    }))
        .gap(0)
        .across(Across::start)
        .padding({0, 0, -gap, 0});
}

} // namespace

Element TodayPage::cards(const TodayModel& today, Time now, bool wide) const {
    const Element urgent = column({needsCard(today), selfCheckInCard(), appointmentsCard(now),
                                   receiptsToSendCard(), gettingStartedCard()})
                               .gap(gap);
    const Element ready = showsReadyCard ? readyCard(today) : Element();
    const Element stages = stagesCard(today), benches = benchesCard(today), waiting = waitingCard(today, now),
                  checklist = checklistCard(today, now), activity = activityCard(today, now);
    Elements rows;
    switch (today.view) {
    case TodayView::owner: {
        const Element money = moneyCard(today, now),
                      three = cardRow(wide, {{4, benches}, {4, waiting}, {4, checklist}});
        if (wide)
            rows = {
                cardRow(wide, {{8, column({urgent, ready}).gap(gap)}, {4, column({stages, money}).gap(gap)}}),
                three};
        else
            rows = {urgent, ready, stages, three, money};
        break;
    }
    case TodayView::bench:
        rows = {urgent, cardRow(wide, {{7, myBenchCard(today)}, {5, myQueueCard(today)}}),
                cardRow(wide, {{6, unassignedCard(today)}, {6, checklist}}),
                cardRow(wide, {{6, benches}, {6, waiting}})};
        break;
    case TodayView::counter:
        rows = {urgent, ready, cardRow(wide, {{6, waiting}, {6, checklist}}),
                cardRow(wide, {{6, benches}, {6, stages}})};
        break;
    }
    rows.push_back(activity);
    return column(std::move(rows)).gap(gap);
}

void TodayPage::collect() {
    if (readyJobs.isEmpty()) return snack(tr("Nothing waiting to be collected."));
    if (readyJobs.size() == 1) return start(collectJob(readyJobs.first()));
    if (showsReadyCard) return scroller.reveal("ready-to-collect");
    start(searchEverywhere());
}
