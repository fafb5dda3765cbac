#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/shared/picking.h"
#include "ui/shop/ui_prefs.h"

namespace {

class AutomaticBackupPanel : public SettingsView {
public:
    AutomaticBackupPanel() { follow(uiPrefs()); }

private:
    Element build() override {
        Elements rows{
            note(tr("The app saves a backup by itself when something has changed. The newest 7 automatic "
                    "backups are kept. Backups you export yourself are never removed."))};
        if (store->memberClient)
            rows.push_back(note(tr("In a shop network the main computer makes the automatic backups.")));
        else
            rows.insert(rows.end(), {howOften(), secondCopy()});
        return settingsPanel(tr("Automatic backup"), std::move(rows));
    }

    Element howOften() {
        const Choices<AutoBackup> choices{{AutoBackup::off, tr("Off")},
                                          {AutoBackup::daily, tr("Every day")},
                                          {AutoBackup::weekly, tr("Every week")}};
        return pairOf(column({form.picker(tr("Back up automatically"), &AppSettings::autoBackup, choices),
                              padded({15, 0, 15, 0}, note(status()))})
                          .gap(6),
                      {}, {.below = 0});
    }
    static QString status() {
        if (const QString error = store->autoBackupError(); !error.isEmpty())
            return tr("The last automatic backup failed: {error}", {{"error", error}});
        const auto last = store->settings.lastAutoBackupAt;
        return last ? tr("Last automatic backup: {time}", {{"time", fmtDateTime(*last)}})
                    : tr("No automatic backup yet");
    }

    Element secondCopy() {
        const QString folder = uiPrefs().backupCopyDir();
        const bool chosen = !folder.isEmpty();
        const QString where =
            chosen
                ? folder
                : tr("No folder chosen. A USB disk or a synced folder keeps a second copy on this computer.");
        Elements words{text(tr("Also copy to")).weight(theme::semibold), text(where).color(theme::secondary)};
        if (chosen && store->copyMissed() && store->autoBackupError().isEmpty())
            words.push_back(
                text(tr("The second copy was not made last time. Check that the folder can be reached."))
                    .font(13)
                    .color(theme::warning));
        Elements buttons{outlinedButton(
            tr("Choose folder"), [this] { return chooseFolder(); }, "folder_open")};
        if (chosen)
            buttons.insert(buttons.begin(),
                           textButton(tr("Stop copying"), [] { uiPrefs().setBackupCopyDir({}); }));
        return byWidth(
            [words = column(std::move(words)), buttons = row(std::move(buttons)).gap(4)](int width) {
                return width < 520 ? column({words, row({buttons})}).gap(8)
                                   : row({column({words}).grow(), buttons});
            });
    }
    Task<> chooseFolder() {
        try {
            if (const auto folder = co_await shown(pickFolder())) uiPrefs().setBackupCopyDir(*folder);
        } catch (const std::exception&) {
            snack(tr("Could not open the folder: {error}",
                     {{"error", friendlyError(std::current_exception())}}));
        }
    }
};

} // namespace

Element automaticBackupPanel() { return view<AutomaticBackupPanel>(); }
