#pragma once

#include <QStringList>

struct ReleaseNotes {
    QString version;
    QStringList lines; // in the language of the screens
};
QList<ReleaseNotes> releaseNotes(); // this version's first
