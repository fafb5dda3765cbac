#include "data/folders.h"

#include "util/files.h"

#include <QStandardPaths>

static QString made(const QString& folder) {
    makeFolder(folder);
    return folder;
}

QString shopFolder() { return made(QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)); }

static QString inDocuments(const QString& name) {
    // Tests never touch a person's documents.
    const auto documents = QStandardPaths::isTestModeEnabled() ? QStandardPaths::AppDataLocation
                                                               : QStandardPaths::DocumentsLocation;
    return made(QStandardPaths::writableLocation(documents) + "/Quelmo/" + name);
}

QString backupsFolder() { return inDocuments("Backups"); }
QString exportsFolder() { return inDocuments("Exports"); }
QString reportsFolder() { return inDocuments("Reports"); }

QString fileStamp(Time at) { return at.toQt().toString("yyyy-MM-dd_HHmmss"); }
