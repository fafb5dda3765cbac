#include "ui/frame/sidebar.h"
#include "data/store.h"
#include "ui/frame/global_search.h"
#include "ui/frame/opening.h"
#include "ui/frame/pages.h"
#include "ui/frame/person.h"
#include "ui/frame/shortcuts.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/scroll.h"

Sidebar::Sidebar(Options options)
    : options(std::move(options)) {
    follow(*store);
}

Element Sidebar::build() {
    Elements rows{
        padded({8, 0, 8, 14}, brandMark(true)),
        searchField(),
        space(8),
        checkInRow(),
    };
    for (const SidebarGroup& group : sidebarGroups()) {
        rows.push_back(
            group.title.isEmpty()
                ? Element(space(12))
                : padded({8, 14, 8, 5}, text(group.title).font(11.5, theme::semibold).color(theme::hint)));
        for (const SidebarItem& item : group.items)
            rows.push_back(item.list ? listRow(int(*item.list)) : pageRow(item.page));
    }
    Element top = scroll(column(std::move(rows))).grow();
    Elements all{top, when(destinationVisible(settingsPage), [&] { return pageRow(settingsPage); }),
                 when(options.touch, [&] { return footer(); })};
    const auto surface = box(column(std::move(all)).padding({10, 14, 10, 10}))
                             .look({.fill = theme::at(options.close ? 1 : 0.92, theme::black)})
                             .grow()
                             .name("sidebar-surface");
    return row({surface, box({}).look({.fill = theme::line}).width(1)})
        .gap(0)
        .across(Across::stretch)
        .width(options.touch ? 260 : 240);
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

Element Sidebar::pageRow(int page) {
    const auto pages = allDestinations();
    const Destination* row = destination(pages, page);
    if (!row) return {};
    const bool selected = options.selected == page;
    const QString label = page == purchasesPage ? tr("Purchases & stock") : row->label;
    const QString detail =
        page == jobsPage ? QString::number(store->jobCounts().open) : shortcutText(pageKey(page));
    const Look plain{.radius = 9};
    const Look tinted{.fill = theme::at(0.2, theme::indigo), .border = 0x1AFFFFFF, .radius = 9};
    return press(::row({icon(row->icon, 18, selected ? theme::lavender : theme::at(0.6, theme::white)),
                        text(label)
                            .font(13.5, selected ? theme::semibold : theme::regular)
                            .color(selected ? theme::white : theme::at(0.85, theme::white))
                            .cut()
                            .grow(),
                        text(detail).font(12).color(theme::hint)})
                     .gap(10))
        .padding(8, 0)
        .height(rowHeight())
        .look(selected ? tinted : plain)
        .role(Role::tab, selected)
        .tip(pageKey(page).isEmpty() ? QString() : withKeys(row->label, pageKey(page)))
        .name(QString("sidebar-page-%1").arg(page))
        .onTap([go = options.go, close = options.close, page] {
            go(page);
            if (close) close();
        });
}

Element Sidebar::listRow(int which) {
    const auto list = JobList(which);
    static constexpr struct {
        const char* name;
        QRgb color;
    } looks[] = {{"late", 0xFFFF8A93}, {"waiting", 0xFFE2C14A}, {"ready", 0xFF3FD3A8}};
    const auto& look = looks[which];
    const int count = jobListCount(list);
    const bool alarming = list == JobList::late && count > 0;
    return press(row({box({}).look({.fill = look.color, .radius = 4}).size(8, 8),
                      text(labelOf(list)).font(13.5).color(theme::at(0.85, theme::white)).cut().grow(),
                      text(QString::number(count))
                          .font(12)
                          .color(alarming ? look.color : theme::at(0.6, theme::white))})
                     .gap(8))
        .padding({32, 0, 8, 0})
        .height(rowHeight())
        .look({.radius = 9})
        .name(QString("sidebar-list-") + look.name)
        .onTap([list, go = options.go, close = options.close] {
            openJobList(list, go);
            if (close) close();
        });
}

Element Sidebar::checkInRow() {
    const int height = options.touch ? 44 : 34;
    auto checkIn = filledButton(tr("Check in a device"), closing([] { return startNewJob(); }), "add")
                       .padding(10, 0)
                       .height(height)
                       .grow()
                       .tip(withKeys(tr("Check in a device"), checkInKey()))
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
    return row({text(personNow()).font(13.5).cut().grow(),
                when(store->lockEnabled(),
                     [&] {
                         return iconButton("lock_outline", tr("Lock (switch user)"),
                                           closing([] { shopKeeper().signOut(); }));
                     })})
        .padding({8, 8, 0, 0});
}
