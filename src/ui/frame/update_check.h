#pragma once

#include "util/notifier.h"
#include "util/task.h"

#include <QByteArray>
#include <QString>
#include <optional>

struct UpdateInfo {
    QString version, url;
};

// A newer version of the program, once it is known. Silent: without an answer there is none.
Task<> checkForUpdate();
const std::optional<UpdateInfo>& availableUpdate();
Notifier& updateFound();

// What the maker's feed says, if it is about a newer version.
std::optional<UpdateInfo> newerVersionIn(const QByteArray& feed);
// Positive when that version is newer than the running one.
int compareVersions(const QString& version);
