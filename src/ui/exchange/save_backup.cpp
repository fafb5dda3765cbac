#include "ui/exchange/save_backup.h"
#include "data/folders.h"
#include "data/store.h"
#include "ui/documents/reports.h"
#include "ui/kit/messages.h"

Task<> saveBackup() {
    try {
        const QString stamp = Time::now().toQt().toString("yyyy-MM-dd_HHmm");
        const QString path = backupsFolder() + "/quelmo-backup-" + stamp + ".zip";
        co_await shopKeeper().flush();
        co_await shopKeeper().exportBackup(path);
        snack(tr("Backup saved: {path}", {{"path", path}}));
        co_await handOver({path});
    } catch (const std::exception&) {
        snack(tr("Backup failed: {error}", {{"error", friendlyError(std::current_exception())}}));
    }
}
