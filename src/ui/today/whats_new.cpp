#include "ui/today/whats_new.h"
#include "data/release_notes.h"
#include "data/store.h"
#include "data/today_prefs.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"

void showWhatsNew() {
    markWhatsNewSeen(shopKeeper());
    const auto content = [](const Leave& leave) {
        const ReleaseNotes notes = releaseNotes().first();
        const Elements lines = each(notes.lines, [](const QString& line) {
            return row({icon("check", 20, theme::good), text(line).grow()}).across(Across::start);
        });
        return dialogPanel({.title = tr("What's new in {version}", {{"version", notes.version}}),
                            .body = column(lines).gap(12),
                            .actions = {filledButton(tr("Close"), leave)},
                            .width = 480});
    };
    openLayer(content, {});
}
