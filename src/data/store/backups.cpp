#include "data/archive.h"
#include "data/auto_backup.h"
#include "data/store.h"

#include <QFile>

static constexpr auto daysBetweenBackups = std::chrono::hours(24 * 7);
// Clocks of several computers may differ by this much; a time further ahead is a mistake.
static constexpr auto clockTolerance = std::chrono::seconds(300);

Task<> AppStore::exportBackup(QString path, BackupOptions options) {
    const bool record = options.record && (!readOnly() || options.force);
    co_await mediaTurns.run([=, this] { return writeBackup(path, options); });
    if (!record) co_return;
    settings.lastBackupAt = Time::now();
    saveQuietly();
}

Task<> AppStore::writeBackup(QString path, BackupOptions options) {
    const auto write = [path, media = mediaDir(), copy = document(), secrets = options.secrets] {
        writeBackupArchive(path, backupText(copy.text({.secrets = secrets})), media);
    };
    const MediaStay stay(*this);
    co_await background.run(write);
}

AppStore::MediaStay::MediaStay(AppStore& store)
    : store(store) {
    ++store.backupsRunning;
}

AppStore::MediaStay::~MediaStay() {
    --store.backupsRunning;
    store.removeUnusedMedia();
}

Task<QString> AppStore::safetyCopy(QString folder) {
    const QString path = newBackupPath(folder, "quelmo-before-restore-");
    co_await exportBackup(path, {.force = true, .record = false, .secrets = true});
    co_return path;
}

bool AppStore::hasRealDocuments() const {
    return !(jobs.empty() && sales.empty() && purchases.empty() && orders.empty() && invoices.empty() &&
             cashUps.empty());
}

std::optional<Time> AppStore::lastAnyBackupAt() const {
    return std::max(settings.lastBackupAt, settings.lastAutoBackupAt);
}

bool AppStore::backupDue() const {
    if (!hasRealDocuments() && customers.empty()) return false;
    const Time now = Time::now();
    const auto believable = [&](std::optional<Time> at) {
        return at && *at <= now + clockTolerance ? at : std::nullopt;
    };
    const auto last = std::max(believable(settings.lastBackupAt), believable(settings.lastAutoBackupAt));
    return !last || now - *last > daysBetweenBackups;
}

void AppStore::noteAutoBackup(Time at, bool missed) {
    backupError.clear();
    secondCopyMissed = missed;
    settings.lastAutoBackupAt = at;
    saveQuietly();
}

bool AppStore::copyMissed() const { return secondCopyMissed && (!autoBackups || autoBackups->wantsCopies()); }

void AppStore::noteFailedAutoBackup(const QString& error) {
    backupError = error;
    listeners.notify();
}
