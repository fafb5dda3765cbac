#include "ui/counter/counter_page.h"
#include "network/counter_screen.h"
#include "ui/counter/close_of_day.h"
#include "ui/counter/gift_cards.h"
#include "ui/counter/panels.h"
#include "ui/kit/controls.h"
#include "ui/kit/keys.h"
#include "ui/kit/page_header.h"
#include "ui/kit/scroll.h"
#include "ui/shop/open.h"

CounterPage::CounterPage() {
    follow(*store);
    counterScreen = [this]() -> std::optional<CounterScreen> {
        if (till->isEmpty() || !isSeen()) return {};
        return CounterScreen{till->items(), till->toPay(till->method)};
    };
    till->search.focus();
    follow(counterOpened, [this] { till->search.focus(true); });
}

CounterPage::~CounterPage() {
    counterScreen = [] { return std::nullopt; };
}

Element CounterPage::build() {
    const int gap = isWide() ? 20 : 16;
    const Element products = productsPanel(till, scroller), sale = salePanel(till, scroller);
    const Element selling =
        isWide() ? Element(row({column({filling(products)}).grow(3), column({filling(sale)}).grow(2)})
                               .gap(gap)
                               .across(Across::stretch))
                 : Element(column({column({sale}), column({products})}).gap(gap));
    const Element page = scroll(column({header(), column({selling, todaysSales(), dayReports()}).gap(gap)})
                                    .padding(pagePadding()))
                             .with(scroller);
    // A scanner types wherever the focus is: what no field takes belongs into the search.
    return withKeys({{cashKey, [this] { askForCash(); }, [this] { return till->cash.isShown(); }}}, page)
        .onText([this](const QString& typed) {
            till->search.set(typed);
            till->search.focus();
        });
}

// The change and the buttons below the field are to be seen too.
void CounterPage::askForCash() {
    till->cash.focus(true);
    scroller.reveal("counter-ways");
}

Element CounterPage::header() {
    Elements actions{outlinedButton(
                         tr("Close the day"), [] { return showCloseDay(); }, "lock_clock"),
                     outlinedButton(
                         tr("Sell a gift card"), [] { return sellGiftCard(); }, "card_giftcard"),
                     softButton(
                         tr("Collect a repair"), [this] { start(collect()); }, "assignment_turned_in")};
    return pageHeader(tr("Counter"), tr("Sell accessories and services without a repair job"), actions)
        .inToolbar();
}

// The one that waits, else whichever the customer names.
Task<> CounterPage::collect() {
    QStringList ready;
    for (const Ref<Job>& job : store->jobs)
        if (job->status == JobStatus::ready) ready << job->id;
    if (ready.size() == 1)
        co_await shown(collectJob(ready[0]));
    else
        co_await shown(searchEverywhere());
}
