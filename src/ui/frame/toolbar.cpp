#include "ui/frame/toolbar.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/frame/clock_button.h"
#include "ui/frame/person.h"
#include "ui/frame/shortcuts.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/network/link_dot.h"
#include "ui/shop/ui_prefs.h"
#include "ui/today/attention_bell.h"

ShellToolbar::ShellToolbar(std::shared_ptr<ToolbarTitle> title, Options options)
    : title(std::move(title))
    , options(std::move(options)) {
    follow(*store);
    follow(this->title->changed);
}

Element ShellToolbar::build() {
    const PageTitle shown = title->title().value_or(options.usual);
    const QString sidebarTip = options.sidebarShown ? tr("Hide sidebar") : tr("Show sidebar");
    const auto content =
        row({iconButton("view_sidebar", sidebarTip + " (" + shortcutText(sidebarKey()) + ")",
                        options.toggleSidebar)
                 .name("sidebar-toggle"),
             row({heading(shown.title)
                      .font(17, theme::bold, -0.3)
                      .lineHeight(1.3)
                      .cut()
                      .name("toolbar-title"),
                  text(shown.subtitle).font(13).color(theme::secondary).cut().name("toolbar-subtitle")})
                 .gap(10)
                 .grow(),
             row({statusDot(true), view<AttentionBell>(), clockButton(true), personMenu()}).gap(8)})
            .padding({14, 0, 20, 0})
            .height(55);
    return box(column({content, box({}).look({.fill = theme::line}).height(1)}))
        .look({.fill = theme::at(0.86, theme::page)})
        .name("shell-toolbar");
}

QString backupText(std::optional<Time> last, Time now) {
    if (!last) return tr("Not backed up yet");
    return last->sameDay(now) ? tr("Backed up today {time}", {{"time", fmtTime(*last)}})
                              : tr("Backed up {date}", {{"date", shortDay(*last)}});
}

static void explainBackupProblem() {
    const QString error = store->autoBackupError();
    const QString message = error.isEmpty() ? tr("The backup is saved in the Backups folder, but the folder "
                                                 "for the second copy could not be reached: "
                                                 "{folder}. Plug the disk in again, or choose another folder "
                                                 "under Settings › Backup and data.",
                                                 {{"folder", uiPrefs().backupCopyDir()}})
                                            : error + "\n\n" +
                                                  tr("The automatic backup could not be saved. The app tries "
                                                     "again within the hour. You can also export "
                                                     "a backup yourself under Settings › Backup and data.");
    openLayer(
        [=](Leave leave) {
            return dialogPanel(
                {.title = error.isEmpty() ? tr("The second copy was not made") : tr("Backup failed"),
                 .body = text(message).color(theme::secondary),
                 .actions = {filledButton(tr("Close"), leave)}});
        },
        {});
}

ShellBottomBar::ShellBottomBar() { follow(*store); }

Element ShellBottomBar::backupState() {
    const bool failed = !store->autoBackupError().isEmpty();
    if (!failed && !store->copyMissed()) {
        const auto last = store->lastAnyBackupAt();
        return text(backupText(last, Time::now()))
            .font(12)
            .color(last ? theme::secondary : theme::notice)
            .cut();
    }
    const QString problem = failed ? tr("Backup failed") : tr("Backed up, but the second copy was not made");
    return press(text(problem).font(12, theme::medium).color(theme::notice).cut())
        .padding(6, 2)
        .look({.radius = 6})
        .name("backup-problem")
        .onTap(explainBackupProblem);
}

Element ShellBottomBar::build() {
    const QString person = store->actor();
    const auto content =
        row({backupState(), when(!person.isEmpty(), text(person).font(12).color(theme::secondary).cut())})
            .gap(18)
            .padding(16, 0)
            .height(27);
    return box(column({box({}).look({.fill = theme::line}).height(1), content}))
        .look({.fill = theme::at(0.9, theme::page)})
        .name("shell-bottom-bar");
}
