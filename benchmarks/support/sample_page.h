/*
 * Draws a typical page from made-up data alone, with no store behind it. build() puts a fixed
 * sidebar beside a scrolling column and hands list the number of jobs and the function that makes
 * a tile from its index. The number and the scroller are static, so code outside can set the
 * length of the list and reach the scrolling without holding the page.
 */
#pragma once

#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

// A page as the shop knows them: a sidebar, a search field, and a list of job tiles.
class SamplePage : public View {
public:
    // Read in build(), so a new number shows only once the page is built again.
    static inline int jobs = 200;
    static inline Scroller scroller;

private:
    // Depends on nothing but i, so the same index gives the same tile. Colours and icons repeat
    // every four tiles: tile 5 is a laptop like tile 1.
    static Element jobTile(int i) {
        static const QRgb colors[] = {0xFF6A70FF, 0xFFE2C14A, 0xFFFFA94D, 0xFF3FD3A8};
        static const char* icons[] = {"smartphone", "laptop", "sports_esports", "tablet"};
        const QRgb color = colors[i % 4];
        const auto pill = [](const QString& label, QRgb ink) {
            return box(text(label).font(11.5, theme::semibold).color(ink))
                .padding(9, 3)
                .look({.fill = theme::at(0.14, ink), .radius = 20});
        };
        const auto badge = box(centered(icon(icons[i % 4], 20, color)))
                               .size(40, 40)
                               .look({.fill = theme::at(0.14, color), .radius = 12});
        // Tiles 0, 3, 6 and so on get the longer caption, so that texts of different lengths are
        // laid out, and cut() applies to both. The tap handler is empty: a tile can be pressed but
        // leads nowhere.
        return press(row({badge,
                          column({text(QString("J-2026-%1  ·  iPhone 13").arg(i)).weight(600).cut(),
                                  caption(
                                      i % 3 ? "Mette Holm · Cracked screen, battery"
                                            : "Nordhavn School · Glass broken in one corner, does not charge")
                                      .cut()})
                              .grow(),
                          caption("4 min ago"), pill("In repair", color)}))
            .look({.fill = 0xA6232528, .fillTo = 0x9C18191C, .border = 0x1AFFFFFF, .radius = 24})
            .padding(18, 14)
            .shadow()
            .key(QString::number(i))
            .onTap([] {});
    }
    static Element sidebarEntry(const QString& iconName, const QString& label, int count) {
        return press(row({icon(iconName, 18, theme::secondary), text(label).grow().cut(),
                          caption(QString::number(count))}))
            .look({.radius = 8})
            .padding(10, 6)
            .onTap([] {});
    }
    Element build() override {
        // The count beside an entry is merely the length of its label, so Today shows 5.
        Elements entries{title("QUELMO"), space(12)};
        for (const char* label :
             {"Today", "Jobs", "Late", "Waiting for customer", "Ready to collect", "Counter", "Customers",
              "Devices", "Purchases & stock", "Price list", "Reports", "Bench"})
            entries.push_back(sidebarEntry("assignment", label, int(strlen(label))));
        const auto side = box(column(entries).padding(12, 16)).look({.fill = theme::black}).width(240);

        Elements filters;
        for (const char* label :
             {"Open", "Needs you now", "Waiting for customer", "Ready to collect", "Unpaid", "All"})
            filters.push_back(outlinedButton(label, [] {}));
        const auto content = column({field("", search)
                                         .icon("search")
                                         .hint("Search job number, customer, device, serial, problem…"),
                                     wrap(filters), list(jobs, jobTile)})
                                 .gap(14)
                                 .padding(28);
        // Only the content is wrapped in scroll, so the sidebar stays where it is.
        return row({side, scroll(content).with(scroller).grow()}).gap(0).across(Across::stretch);
    }
    // A member rather than a local of build(), so it lives as long as the page.
    FieldText search;
};
