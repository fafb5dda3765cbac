/*
 * Lays out the cards of the bench from the store: the work in hand, then the queue and the jobs
 * nobody has taken.
 */
#include "ui/bench/benches_page.h"
#include "data/store.h"
#include "data/today.h"
#include "l10n/l10n.h"
#include "ui/kit/layout.h"
#include "ui/kit/page_header.h"
#include "ui/kit/scroll.h"
#include "ui/shop/bench_cards.h"

BenchesPage::BenchesPage() { follow(*store); }

Element BenchesPage::build() {
    // One model feeds the three cards, so they agree on who is working and on the time.
    const TodayModel today = buildToday(*store, store->actor(), Time::now(), TodayView::bench);
    const Element mine = myBenchCard(today),
                  waiting = column({myQueueCard(today), unassignedCard(today)}).gap(16);
    const Element cards =
        isWide()
            ? Element(row({column({mine}).grow(7), column({waiting}).grow(5)}).gap(16).across(Across::start))
            : column({mine, waiting}).gap(16);
    return scroll(
        column({pageHeader(tr("Bench"), store->actor()).inToolbar(), cards}).padding(pagePadding()));
}
