#pragma once

#include "models/settings.h"

#include <QDir>
#include <QFileInfo>

// The shop that issues a document: a copy of its settings, and the folder of its pictures. With copies of the
// records, that is all a document needs, so it can be made in the background.
struct Issuer {
    AppSettings settings;
    QDir media;

    // Names come from other computers too, and never lead out of the folder.
    QString mediaFile(const QString& name) const { return media.filePath(QFileInfo(name).fileName()); }
};
