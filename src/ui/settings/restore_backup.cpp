/*
 * Replaces all data with that of a backup, or erases the shop's records, and saves a safety copy
 * before either. Both run on the main computer only and ask before they touch anything. A restore
 * goes through choosing a file, confirming, checking the age and origin of the backup, then
 * copying and importing behind a blocking dialog. A failed copy stops the restore, while erasing
 * can go on after a second question.
 */
#include "ui/settings/restore_backup.h"
#include "data/edit.h"
#include "data/folders.h"
#include "models/format.h"
#include "network/shop_link.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/progress.h"
#include "ui/shared/picking.h"
#include "ui/shop/shop_network.h"

#include <QFileInfo>

namespace {

// For use inside a catch block, as current_exception is null outside one.
QString reason() { return friendlyError(std::current_exception()); }

// Gives nothing both when the user cancels and when the choice fails. The failure has been
// reported here by then, so the caller can simply stop.
Task<std::optional<QString>> askForBackup() {
    try {
        const QStringList paths = co_await askForFiles({.types = backupFiles(), .folder = backupsFolder()});
        if (!paths.isEmpty()) co_return paths[0];
    } catch (const std::exception&) {
        snack(tr("Could not open the file: {error}", {{"error", reason()}}));
    }
    co_return std::nullopt;
}

// The path is taken by value, so the coroutine keeps its own copy while it waits for answers.
Task<bool> isNewEnough(QString path) {
    const auto saved = co_await AppStore::backupSavedAt(path);
    const auto changed = store->savedAt();
    // A backup up to 60 seconds older than the data passes without a question. With data changed
    // at 12:00:00, a backup from 11:59:10 passes and one from 11:58:50 is asked about. If either
    // time is unknown, there is nothing to compare and the restore goes on.
    if (!saved || !changed || *saved >= *changed - std::chrono::seconds(60)) co_return true;
    co_return co_await confirm(
        {.title = tr("This backup is older than your data"),
         .message =
             tr("The backup is from {backup}; the app was last changed {data}. Everything done since then "
                "is replaced. A safety copy of today is kept first.",
                {{"backup", fmtDateTime(*saved)}, {"data", fmtDateTime(*changed)}}),
         .confirmLabel = tr("Restore the older backup"),
         .destructive = true});
}

// The id decides whenever the backup has one, so a computer that was renamed still counts as the
// same. The name is compared only without an id, and a backup with neither counts as made here.
bool isFromElsewhere(const AppStore::Origin& origin) {
    if (!origin.id.isEmpty()) return origin.id != store->deviceId();
    return !origin.name.isEmpty() && origin.name != store->deviceName();
}

// Two computers that both go on would hand out the same numbers.
Task<bool> mayComeFromElsewhere(QString path) {
    const auto origin = co_await AppStore::backupOrigin(path);
    if (!origin || !isFromElsewhere(*origin)) co_return true;
    const Params device{{"device", origin->name}};
    // The id alone can show that the backup is foreign. Without a name to go with it, the question
    // speaks of another computer in general.
    const bool named = !origin->name.isEmpty();
    co_return co_await confirm(
        {.title = named ? tr("This backup was made on {device}", device)
                        : tr("This backup was made on another computer"),
         .message =
             named ? tr("Use one computer for the shop from now on. If {device} keeps working too, both will "
                        "hand out the same job and invoice numbers.",
                        device)
                   : tr("Use one computer for the shop from now on. If another computer keeps working too, "
                        "both will hand out the same job and invoice numbers."),
         .confirmLabel = tr("Restore here")});
}

// Nobody works while the data is exchanged: what came after the safety copy would be in neither.
class Standstill {
public:
    // The dialog opens with the object and closes with it, so the scope of the variable marks how
    // long work is held up.
    explicit Standstill(const QString& title)
        : leave(openLayer(
              [title](const Leave& leave) {
                  // Answers no when asked whether the dialog may close, so the user can't dismiss
                  // it during the work.
                  leave.ask([]() -> Task<bool> { co_return false; });
                  return dialogPanel({.title = title, .body = progressBar(), .width = 420});
              },
              {})) {}
    // A copy would close the same layer a second time.
    Standstill(const Standstill&) = delete;
    // Runs when an exception leaves the scope too, so a failed copy or import does not leave the
    // dialog standing.
    ~Standstill() { leave(); }

private:
    const Leave leave;
};

// Changes still waiting to be written are flushed first, so that the copy contains them. Returns
// the path of the copy.
Task<QString> keepSafetyCopy() {
    co_await shopKeeper().flush();
    co_return co_await shopKeeper().safetyCopy(backupsFolder());
}

// Most backups hold no secrets. Without a word nobody would notice until a message isn't sent.
QStringList secretsLost(const AppSettings& before, const AppSettings& now) {
    QStringList lost;
    // A secret is lost when it was filled before and is empty now. One that was never set, or that
    // the backup brings with another value, is not reported.
    const auto compare = [&](QString AppSettings::*secret, const QString& name) {
        if (!(before.*secret).isEmpty() && (now.*secret).isEmpty()) lost << name;
    };
    compare(&AppSettings::smtpPassword, tr("e-mail password"));
    compare(&AppSettings::smsKey, tr("SMS token"));
    compare(&AppSettings::aiKey, tr("AI key"));
    return lost;
}

// Messages show the file name without its folders.
QString nameOf(const QString& path) { return QFileInfo(path).fileName(); }

} // namespace

// Questions come first and changes last, so stopping at any question leaves the data as it was.
Task<> restoreBackup() {
    if (!isMainComputer()) co_return;
    const auto path = co_await askForBackup();
    if (!path) co_return;
    const bool sure = co_await confirm(
        {.title = tr("Replace all data?"),
         .message =
             tr("Everything currently in the app will be replaced by {file}, including PINs and the recovery "
                "code. A safety copy of the current data is kept first.",
                {{"file", nameOf(*path)}}),
         .confirmLabel = tr("Restore"),
         .destructive = true});
    if (!sure) co_return;
    try {
        // The question about the other computer comes only after a yes to the age of the backup.
        // Both checks read the file, so they sit inside the try, where an unreadable backup ends
        // in the message below.
        const bool goesOn = co_await isNewEnough(*path) && co_await mayComeFromElsewhere(*path);
        // Checked after the last question, so ownership holds when the work starts and not just
        // when the first dialog opened.
        if (!goesOn || !store->isOwner()) co_return;
        QString kept;
        // A full copy of the settings, because the import replaces the ones in the store and
        // secretsLost needs both.
        AppSettings before;
        {
            // The inner scope ends before the result is shown, so the blocking dialog is gone by
            // then.
            const Standstill standstill(tr("Restoring the backup…"));
            // Must come before the import. If the copy throws, control goes to the catch block and
            // the data has not been replaced.
            kept = co_await keepSafetyCopy();
            before = store->settings;
            co_await shopKeeper().importBackup(*path);
            // There may be no link to other computers. When there is one, it is told after the
            // import has succeeded.
            if (shopLink) co_await shopLink->numberRestored();
        }
        const QString restored =
            tr("Backup restored. Your data from before is kept in {file}.", {{"file", nameOf(kept)}});
        const QStringList lost = secretsLost(before, store->settings);
        // A plain message is enough when nothing is missing. Otherwise the text also lists the
        // secrets to enter again.
        if (lost.isEmpty()) co_return snack(restored);
        offer(restored + ' ' +
                  tr("The backup lacks these, so enter them again in Settings: {secrets}.",
                     {{"secrets", lost.join(", ")}}),
              {}, {});
    } catch (const std::exception&) {
        snack(tr("Restore failed: {error}", {{"error", reason()}}));
    }
}

// Unlike a restore, this can go on without a safety copy, but only after the user has agreed to
// that separately.
Task<> eraseAllData() {
    if (!isMainComputer()) co_return;
    const bool sure = co_await confirm(
        {.title = tr("Erase all customers, devices, jobs, sales and purchases?"),
         .message =
             tr("A safety copy is saved in the Backups folder first. Photos, signatures and receipts are "
                "deleted too. These are kept: business details and all other settings, technicians and PINs, "
                "the price list with its stock, gift cards, used devices, appointments, self check-ins, "
                "manuals and the activity log."),
         .confirmLabel = tr("Erase"),
         .destructive = true});
    if (!sure) co_return;

    // Declared outside the try, because the question after it needs both. co_await is not allowed
    // in a catch block, so the reason is stored there and shown later.
    QString kept, problem;
    try {
        const Standstill standstill(tr("Saving a safety copy…"));
        kept = co_await keepSafetyCopy();
    } catch (const std::exception&) {
        problem = reason();
    }
    // An empty path is the sign that no copy was made.
    if (kept.isEmpty()) {
        const bool anyway =
            co_await confirm({.title = tr("The safety copy could not be saved"),
                              .message = tr("{error} If you erase now, the data cannot be brought back.",
                                            {{"error", problem}}),
                              .confirmLabel = tr("Erase anyway"),
                              .destructive = true});
        if (!anyway) co_return;
    }
    // The clearing is one edit, made in the name of the owner.
    edit([](AppStore& shop) { shop.clearAll(); }, {.byOwner = true});
    // Names the copy only if there is one. After "Erase anyway" the path is still empty, so the
    // short text is shown.
    snack(kept.isEmpty()
              ? tr("All data erased")
              : tr("All data erased. Your data from before is kept in {file}.", {{"file", nameOf(kept)}}));
}
