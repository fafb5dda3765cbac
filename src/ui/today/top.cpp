#include "ui/today/top.h"
#include "data/store.h"
#include "data/today_prefs.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"

namespace {

// --- Search and the usual next steps ---

QString searchKeys() {
#ifdef Q_OS_MACOS
    return QStringLiteral("⌘ K");
#else
    return QStringLiteral("Ctrl K");
#endif
}

Element searchBar(bool wide) {
    const Element keys = when(wide, [] {
        return box(text(searchKeys()).font(12, theme::medium).color(theme::secondary))
            .look({.border = theme::line, .radius = 7})
            .padding(8, 4);
    });
    const QString hint = tr("Find a customer, phone number, job no. or IMEI");
    const Look look{.fill = 0x9916181A, .border = 0x1AFFFFFF, .radius = 26};
    Look hovered = look;
    hovered.fill = theme::raised;
    return press(row({icon("search", 22, theme::secondary),
                      text(hint).color(theme::secondary).lineHeight(1.2).lines(2).grow(), keys}))
        .looks(look, hovered)
        .padding({18, 0, 16, 0})
        .height(52)
        .label(tr("Search"))
        .name("today-search")
        .onTap([] { return searchEverywhere(); });
}

template <class F> Press tallButton(const QString& label, const QString& icon, F tap) {
    return outlinedButton(label, std::move(tap), icon)
        .looks({.border = theme::line, .radius = 26},
               {.fill = theme::raised, .border = theme::line, .radius = 26})
        .height(52);
}

} // namespace

Element searchAndActions(bool wide, Action collect) {
    const bool sells = store->can(Permission::counter) && canOpenPage(counterPage);
    const Element sell = when(sells, [&] {
        return tallButton(wide ? tr("Sell at the counter") : tr("Sell"), "point_of_sale",
                          [] { openPage(counterPage); })
            .grow(!wide);
    });
    const Element handOut =
        tallButton(tr("Collect"), "handshake", std::move(collect)).grow(!wide).name("today-collect");
    if (wide) return row({filling(searchBar(wide)), sell, handOut}).gap(8);
    const Element checkIn = filledButton(
                                tr("Check in a device"), [] { return startNewJob({}); }, "add")
                                .height(52);
    return column({searchBar(wide), checkIn, row({handOut, sell}).gap(8)}).gap(8);
}

// --- Who looks at what ---

static QString greeting(int hour) {
    return hour < 5    ? tr("Working late")
           : hour < 12 ? tr("Good morning")
           : hour < 18 ? tr("Good afternoon")
                       : tr("Good evening");
}

Element greetingAndViews(Time now, TodayView shown) {
    const bool named = store->lockEnabled() && store->signedIn;
    const QString words = greeting(now.hour()) + (named ? ", " + *store->signedIn : QString());
    Choices<TodayView> views{{TodayView::bench, tr("Bench")}, {TodayView::counter, tr("Counter")}};
    if (store->can(Permission::reports)) views.insert(views.begin(), {TodayView::owner, tr("Owner")});
    return wrap({column({heading(words).font(28, theme::medium, -0.6).lineHeight(1.21),
                         text(fmtDate(now)).color(theme::secondary).name("today-date")}),
                 segments(
                     views, shown, [](TodayView view) { setTodayView(shopKeeper(), view); },
                     SegmentStyle::large)})
        .gap(16, 12)
        .along(Along::between);
}

// --- Headlines ---

// None for a page that isn't there for this person.
static Action opening(JobsTarget target) {
    switch (target) {
    case JobsTarget::reports:
        if (!canOpenPage(reportsPage)) return {};
        return [] { openPage(reportsPage); };
    case JobsTarget::open: return [] { openJobs(JobsInWork{}); };
    case JobsTarget::late: return [] { openJobs(JobsInWork{.late = true}); };
    case JobsTarget::mine: return [] { openJobs(JobsInWork{.mine = true}); };
    case JobsTarget::mineLate: return [] { openJobs(JobsInWork{.late = true, .mine = true}); };
    case JobsTarget::ready: return [] { openJobs(JobFilter::ready); };
    case JobsTarget::approval: return [] { openJobs(JobFilter::approval); };
    case JobsTarget::schedule: return [] { openJobs(JobArrangement::schedule); };
    }
    return {};
}

static Element headlinePanel(const Headline& headline, bool compact) {
    const bool bad = headline.tone == DeltaTone::bad, warn = headline.tone == DeltaTone::warn;
    const Element value = fitting(headline.value, 20, theme::semibold, bad ? theme::rose : theme::white);
    const Element label = text(headline.label).font(13.5).color(theme::secondary).lines(compact ? 4 : 2);
    const Element detail = when(!headline.detail.isEmpty(), [&] {
        return text(headline.detail)
            .font(12.5, warn ? theme::semibold : theme::regular)
            .color(warn ? theme::white : theme::secondary)
            .cut();
    });
    const Element main = compact ? Element(column({value, label}))
                                 : row({column({value}).grow(2), column({label}).grow(3)}).gap(8);
    Panel made = panel(column({main, detail})).padding(18, 12);
    if (const Action open = opening(headline.target)) made.onTap(open);
    return made.grow();
}

Element headlineRow(const QList<Headline>& headlines) {
    return byWidth([headlines](int width) -> Element {
        constexpr int gap = 10;
        const qsizetype count = headlines.size(), inRow = width < 720 ? 2 : count;
        const bool compact = width < 720 || (width - (count - 1) * gap) / count < 280;
        Elements rows;
        for (qsizetype first = 0; first < count; first += inRow)
            rows.push_back(row(each(headlines.mid(first, inRow),
                                    [&](const Headline& one) { return headlinePanel(one, compact); }))
                               .gap(gap)
                               .across(Across::stretch));
        return column(std::move(rows)).gap(gap);
    });
}
