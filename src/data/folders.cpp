#include "data/folders.h"

#include "util/files.h"

#include <QStandardPaths>

static QString made(const QString& folder) {
    makeFolder(folder);
    return folder;
}

QString shopFolder() { return made(QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)); }

QString backupsFolder() {
    return made(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) + "/Quelmo/Backups");
}

QString fileStamp(Time at) { return at.toQt().toString("yyyy-MM-dd_HHmmss"); }
