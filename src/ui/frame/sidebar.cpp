#include "ui/frame/sidebar.h"
#include "data/store.h"
#include "ui/frame/clock_button.h"
#include "ui/frame/global_search.h"
#include "ui/frame/shortcuts.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/scroll.h"

Sidebar::Sidebar(Options options)
    : options(std::move(options)) {
    follow(*store);
}

static Element groupHeading(const QString& title) {
    if (title.isEmpty()) return space(12);
    return padded({8, 14, 8, 5}, text(title).font(11.5, theme::semibold).color(theme::hint));
}

Element Sidebar::build() {
    Elements rows{
        padded({8, 0, 8, 14}, brandMark(true)),
        searchField(),
        space(8),
        checkInRow(),
    };
    Elements foot;
    const char* group = nullptr;
    for (const PageRow* page : visiblePages()) {
        if (!page->group) {
            foot.push_back(pageRow(*page));
            continue;
        }
        if (std::exchange(group, page->group) != page->group) rows.push_back(groupHeading(tr(page->group)));
        rows.push_back(pageRow(*page));
        if (page->page == jobsPage)
            for (Element& list : jobLists()) rows.push_back(std::move(list));
    }
    // The rows scroll as far as the edge, so that the scroll bar stands beside them.
    const QMargins side{10, 0, 10, 0};
    Elements below{column(std::move(foot)), when(options.touch, [&] { return footer(); })};
    Elements all{scroll(padded(side, column(std::move(rows)))).grow(),
                 padded(side, column(std::move(below)))};
    const auto surface = box(column(std::move(all)).padding({0, 14, 0, 10}))
                             .look({.fill = theme::at(options.close ? 1 : 0.92, theme::black)})
                             .grow()
                             .name("sidebar-surface");
    return row({surface, box({}).look({.fill = theme::line}).width(1)})
        .gap(0)
        .across(Across::stretch)
        .width(int((options.touch ? 260 : 240) * theme::textScale()));
}

Element Sidebar::searchField() {
    return press(row({icon("search", 18, theme::at(0.6, theme::white)),
                      text(tr("Search…")).font(13.5).color(theme::at(0.5, theme::white)).grow(),
                      text(shortcutText(appKey(Qt::Key_K))).font(12).color(theme::hint)}))
        .padding(12, 0)
        .height(rowHeight())
        .looks({.fill = theme::field, .border = theme::line, .radius = 9},
               {.fill = theme::raised, .border = theme::line, .radius = 9})
        .label(tr("Search customers, phone numbers, jobs or IMEI"))
        .name("sidebar-search")
        .onTap(closing([] { return showGlobalSearch(); }));
}

static QString withKeys(const QString& label, const QKeySequence& keys) {
    return keys.isEmpty() ? label : label + " (" + shortcutText(keys) + ")";
}

Element Sidebar::pageRow(const PageRow& page) {
    const bool selected = options.selected == page.page;
    const QString label = tr(page.inSidebar ? page.inSidebar : page.label);
    const QString detail =
        page.page == jobsPage ? QString::number(store->jobCounts().open) : shortcutText(keyOf(page));
    const Look plain{.radius = 9};
    const Look tinted{.fill = theme::at(0.2, theme::indigo), .border = 0x1AFFFFFF, .radius = 9};
    return press(::row({icon(page.icon, 18, selected ? theme::lavender : theme::at(0.6, theme::white)),
                        text(label)
                            .font(13.5, selected ? theme::semibold : theme::regular)
                            .color(selected ? theme::white : theme::at(0.85, theme::white))
                            .lineHeight(1.15)
                            .lines(2)
                            .grow(),
                        text(detail).font(12).color(theme::hint)})
                     .gap(10))
        .padding(8, 0)
        .height(rowHeight())
        .look(selected ? tinted : plain)
        .role(Role::tab, selected)
        .tip(page.key ? withKeys(tr(page.label), keyOf(page)) : QString())
        .name(QString("sidebar-page-%1").arg(page.page))
        .onTap(closing([to = page.page] { openPage(to); }));
}

// The jobs that somebody should look at, below the jobs page.
Elements Sidebar::jobLists() {
    const auto line = [this](const char* name, QRgb color, auto which, bool alarming = false) {
        const auto count =
            std::ranges::count_if(store->jobs, [&](const auto& job) { return passes(which, *job); });
        return press(row({box({}).look({.fill = color, .radius = 4}).size(8, 8),
                          text(labelOf(which))
                              .font(13.5)
                              .color(theme::at(0.85, theme::white))
                              .lineHeight(1.15)
                              .lines(2)
                              .grow(),
                          text(QString::number(count))
                              .font(12)
                              .color(alarming && count ? color : theme::at(0.6, theme::white))})
                         .gap(8))
            .padding({28, 0, 8, 0})
            .height(rowHeight())
            .look({.radius = 9})
            .name(QString("sidebar-list-") + name)
            .onTap(closing([which] { openJobs(which); }));
    };
    return {line("late", theme::rose, JobsInWork{.late = true}, true),
            line("waiting", theme::notice, JobFilter::approval),
            line("ready", theme::mint, JobFilter::ready)};
}

Element Sidebar::checkInRow() {
    const int height = int((options.touch ? 44 : 34) * theme::textScale());
    const QString label = tr("Check in a device");
    auto checkIn =
        press(row({icon("add", 18, theme::black),
                   text(label).font(13.5, theme::semibold).lineHeight(1.1).color(theme::black).lines(2)})
                  .gap(6)
                  .along(Along::center))
            .looks({.fill = theme::white, .radius = height / 2.0},
                   {.fill = 0xFFE9EAEC, .radius = height / 2.0})
            .onTap(closing([] { return startNewJob({}); }))
            .padding(10, 0)
            .height(height)
            .grow()
            .tip(withKeys(label, checkInKey()))
            .name("sidebar-check-in");
    auto scan = press(row({icon("qr_code_scanner", 18)}).along(Along::center))
                    .looks({.border = theme::line, .radius = 22},
                           {.fill = theme::raised, .border = theme::line, .radius = 22})
                    .size(height, height)
                    .tip(tr("Scan a label or IMEI"))
                    .onTap(closing([] { return scanAndOpen(); }));
    return row({checkIn, scan}).gap(8);
}

Element Sidebar::footer() {
    const auto lock = [&] {
        return iconButton("lock_outline", tr("Lock (switch user)"), closing([] { shopKeeper().signOut(); }));
    };
    const auto person = row({text(store->actor()).font(13.5).cut().grow(), when(store->lockEnabled(), lock)});
    return column({clockButton(false), person}).padding({8, 8, 0, 0});
}
