#include "ui/today/notices.h"
#include "data/edit.h"
#include "data/release_notes.h"
#include "data/today_prefs.h"
#include "models/format.h"
#include "ui/kit/messages.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/shop/shop_network.h"
#include "ui/today/whats_new.h"

Element notice(NoticeParts parts) {
    const Element words =
        row({icon(parts.icon, 20, parts.color), text(parts.words).font(13.5).grow()}).gap(10);
    if (parts.button.isEmpty())
        return padded({0, 0, 0, 12}, panel(row({filling(words), icon("chevron_right", 20, theme::secondary)}))
                                         .padding(18, 14)
                                         .onTap(parts.act));
    const Element button = smallButton(parts.button, parts.act);
    const auto content = [=](int room) -> Element {
        if (room >= 520) return row({filling(words), button}).gap(8);
        return column({words, row({fill(), button})}).gap(8);
    };
    return padded({0, 0, 0, 12}, panel(byWidth(content)).padding(18, 10));
}

Element whatsNewNotice() {
    if (!whatsNewDue(*store)) return {};
    return notice({.icon = "auto_awesome",
                   .color = theme::lavender,
                   .words = tr("What's new in {version}", {{"version", releaseNotes().first().version}}),
                   .act = showWhatsNew});
}

static Task<> removeSampleData() {
    if (!isMainComputer()) co_return;
    const bool sure = co_await confirm({.title = tr("Remove sample data?"),
                                        .message = tr("Only the sample customers, jobs, sales and purchases "
                                                      "are removed. Anything you entered yourself stays."),
                                        .confirmLabel = tr("Remove"),
                                        .destructive = true});
    if (sure) edit([](AppStore& shop) { shop.removeDemoData(); });
}

Element dataNotice() {
    if (store->hasDemoData())
        return notice({.icon = "science",
                       .color = theme::gold,
                       .words = tr("You are looking at sample data. Remove it when you are ready to start."),
                       .button = tr("Remove sample data"),
                       .act = action(removeSampleData)});
    if (!store->backupDue()) return {};
    const auto last = store->lastAnyBackupAt();
    if (!last && store->memberClient) return {}; // the main computer has everything too
    return notice(
        {.icon = "backup",
         .color = theme::warning,
         .words = last ? tr("Last backup {date}. Make one at least once a week.", {{"date", fmtDate(*last)}})
                       : tr("No backup yet. Everything is on this computer only."),
         .button = tr("Back up now"),
         .act = action([] { return backupNow(); })});
}
