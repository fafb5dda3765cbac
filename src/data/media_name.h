#pragma once

#include <QString>

// Media names also come from backups and from other computers: only these may become a path.
bool isSafeMediaName(const QString& name);
// prefix_id.extension, always a safe name.
QString newMediaName(const QString& prefix, const QString& extension);
