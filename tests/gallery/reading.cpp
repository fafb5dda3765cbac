/*
 * Puts the pieces that show text and state side by side, in the cases where their look changes.
 * readingSection sets a page header above two groups, labels and panels, and arranges the groups
 * by the width it is given. A press on a sample either does nothing or shows a snack, so no data
 * is touched.
 */
#include "gallery/sections.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/shared/looks.h"
#include "ui/shared/status_toggle.h"

// The values sit on edges on purpose: scores 50 and 49 next to each other, {} for no score, a row
// with only spaces and one with a text too long for a narrow column. The pills and badges walk
// over allOf, so they need no list of their own to be kept up to date.
static Element labels() {
    return panel(column({
        sectionTitle("Section title"),
        sectionTitle("With something beside it", textButton(
                                                     "Book", [] {}, "calendar_month")),
        wrap(each(allOf<JobStatus>(), [](JobStatus s) { return stagePill(s); })),
        space(16),
        wrap(each(allOf<DeviceType>(),
                  [](DeviceType t) { return iconBadge(deviceIcon(t), theme::lavender); })),
        divider(),
        wrap({scoreRing(92, 34), scoreRing(77, 34), scoreRing(50, 34), scoreRing(49, 34), scoreRing({}, 34),
              scoreRing(86, 88), brandMark(), brandMark(true), stepBadge(1)})
            .gap(14, 8),
        divider(),
        infoRow("Problem", "Cracked screen, battery"),
        infoRow("Serial number", "F2LXK0ABCD12"),
        infoRow("Blank", "  "),
        infoRow(
            "Long",
            "It fell into the sea near Skagen and has since shown green stripes, but only while it charges, "
            "and the left speaker crackles."),
        divider(),
        statusToggle(CheckStatus::warn, [](CheckStatus s) { snack(labelOf(s)); }),
    }));
}

// Pressable and selected are shown apart and together: the inner selected panel has no onTap, the
// outer one has.
static Element panels() {
    return column({
                      panel(caption("A panel with others inside")).padding(20, 24),
                      panel(column({sectionTitle("Nested"), panel(text("Plain inside")),
                                    panel(text("Can be pressed")).onTap([] {}),
                                    panel(text("Selected")).selected(true)})
                                .gap(10)),
                      panel(text("Can be pressed")).onTap([] { snack("Pressed"); }),
                      panel(text("Selected")).selected(true).onTap([] {}),
                      panel(emptyState("inbox", "Nothing here", "No jobs match this filter.",
                                       filledButton("Show all jobs", [] {}))),
                  })
        .gap(14);
}

Element readingSection() {
    return column({
        pageHeader("Customers", "148 customers",
                   {outlinedButton(
                        "Scan label", [] {}, "qr_code_scanner"),
                    filledButton(
                        "New customer", [] {}, "add")}),
        byWidth([](int width) -> Element {
            // At 799 the groups stand below each other, from 800 on beside each other, where both
            // grow to share the width and start at the same top edge.
            return width < 800 ? column({labels(), panels()}).gap(14)
                               : row({Line(column({labels()})).grow(), Line(column({panels()})).grow()})
                                     .gap(20)
                                     .across(Across::start);
        }),
    });
}
