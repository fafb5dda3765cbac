#include "data/store.h"
#include "models/format.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/cards.h"

static Element entryRow(const ActivityEntry& entry, Time now) {
    return row({personDisc(entry.user), text(entry.text).font(13.5).lineHeight(1.3).lines(2).grow(),
                text(relativeTime(entry.at, now)).font(12.5).color(theme::secondary).cut()})
        .minHeight(40);
}

Element activityCard(const TodayModel& today, Time now) {
    Elements rows = each(today.activity, [&](const auto& entry) { return entryRow(*entry, now); });
    if (rows.empty()) rows.push_back(quietLine(tr("Nothing has happened yet.")));
    const Element log =
        when(store->isOwner(), [] { return linkAtEnd(tr("Open the activity log"), openActivityLog); });
    return card(tr("Recent activity"), log, std::move(rows));
}
