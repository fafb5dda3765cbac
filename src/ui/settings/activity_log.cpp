#include "ui/settings/activity_log.h"
#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/scroll.h"

static Element entryRow(const ActivityEntry& entry) {
    const QString when = fmtDateTime(entry.at);
    return column({text(entry.text).font(13.5), text(entry.user.isEmpty() ? when : when + " · " + entry.user)
                                                    .font(12)
                                                    .color(theme::secondary)})
        .padding({0, 5, 12, 5});
}

void showActivityLog() {
    constexpr size_t most = 500;
    // A computer that was away brings old ones late.
    const auto all = newestFirst(Records<ActivityEntry>(store->activity.rbegin(), store->activity.rend()),
                                 &ActivityEntry::at);
    // Copies: entries logged from now on appear the next time.
    const auto newest = std::make_shared<std::vector<ActivityEntry>>();
    for (size_t i = 0; i < all.size() && i < most; ++i) newest->push_back(*all[i]);
    openLayer(
        [newest](Leave leave) {
            const auto rows =
                list(int(newest->size()), [newest](int i) { return entryRow((*newest)[size_t(i)]); });
            const Element body =
                newest->empty() ? Element(centered(text(tr("Nothing logged yet.")).color(theme::secondary)))
                                : scroll(List(rows).gap(0).usualHeight(48)).lined();
            return dialogPanel({.title = tr("Activity log"),
                                .body = body,
                                .actions = {filledButton(tr("Close"), leave)},
                                .width = 560,
                                .listHeight = 494});
        },
        {});
}
