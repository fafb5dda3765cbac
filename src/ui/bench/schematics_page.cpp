/*
 * Draws the library of manuals and boards: a header with three actions, and below it either an
 * invitation to begin or a searchable list. The list is filtered from the store anew at each
 * build, so typing in the search field and changes in the store both show by a redraw alone.
 */
#include "ui/bench/schematics_page.h"
#include "data/records.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/shop/manuals_panel.h"

// A manual is found when each typed word occurs somewhere in its title or scope, in any order and
// case: "board x2" finds "X2 main board". With nothing typed there are no words to fail, so the
// whole library comes back.
static Records<ManualEntry> manualsWith(const QString& typed) {
    const QStringList words = typed.simplified().split(u' ', Qt::SkipEmptyParts);
    Records<ManualEntry> found = recordsWhere(store->manuals, [&](const ManualEntry& manual) {
        // The space keeps a word from matching across the seam between title and scope.
        const QString all = manual.title + ' ' + manual.scope();
        return std::ranges::all_of(
            words, [&](const QString& word) { return all.contains(word, Qt::CaseInsensitive); });
    });
    // Titles that differ only in case compare as equal and keep the order they were found in.
    std::ranges::stable_sort(found, {}, [](const Ref<ManualEntry>& one) { return one->title.toLower(); });
    return found;
}

SchematicsPage::SchematicsPage() { follow(*store); }

Element SchematicsPage::build() {
    const Elements actions{outlinedButton(
                               tr("Open board"), [] { return openBoardFile({}); }, "developer_board"),
                           outlinedButton(
                               tr("Add link"), [] { return addManual({}, ManualKind::link); }, "link"),
                           filledButton(
                               tr("Add file"), [] { return addManual({}, ManualKind::file); }, "add")};
    // Counts the whole library, not the matches of the search.
    const QString count = trn(double(store->manuals.size()), "1 manual or board", "{n} manuals and boards");
    return scroll(column({pageHeader(tr("Schematics"), count, actions).inToolbar(), library()})
                      .padding(pagePadding()))
        .key("page");
}

Element SchematicsPage::library() {
    // An empty library hides the search field too; a search without matches, further down, has to
    // leave it in place.
    if (store->manuals.empty())
        return emptyState("developer_board", tr("No manuals yet"),
                          tr("Keep service manuals, schematics and boardview files here: add one once and it "
                             "shows on every {device}.",
                             {{"device", tr("device")}}),
                          outlinedButton(tr("Try the sample board"), [] { return openSampleBoard({}); }));
    const auto search = field({}, query)
                            .icon("search")
                            .hint(tr("Search title, brand, model…"))
                            .name("manuals-search")
                            .onChange([this](const QString&) { refresh(); });
    const Records<ManualEntry> found = manualsWith(query.text());
    // The row function holds its own copy of the found records, as it can be called after this
    // method has returned.
    const Element rows =
        found.empty()
            ? Element(
                  emptyState("developer_board", tr("No matches"), tr("Try a different search or filter.")))
            : panel(list(int(found.size()), [found](int i) { return manualRow(*found[size_t(i)], {}); })
                        .gap(0)
                        .usualHeight(54))
                  .padding(22, 10);
    return column({search, rows}).gap(16);
}
