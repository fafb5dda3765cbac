#include "data/folders.h"

#include "util/files.h"

#include <QStandardPaths>

static QString made(const QString& folder) {
    makeFolder(folder);
    return folder;
}

QString shopFolder() { return made(QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)); }

QString backupsFolder() {
    // Tests never touch a person's documents.
    const auto documents = QStandardPaths::isTestModeEnabled() ? QStandardPaths::AppDataLocation
                                                               : QStandardPaths::DocumentsLocation;
    return made(QStandardPaths::writableLocation(documents) + "/Quelmo/Backups");
}

QString fileStamp(Time at) { return at.toQt().toString("yyyy-MM-dd_HHmmss"); }
