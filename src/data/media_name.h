#pragma once

#include <QSet>
#include <QString>

struct ShopData;

// Media names also come from backups and from other computers: only these may become a path.
bool isSafeMediaName(const QString& name);
// prefix_id.extension, always a safe name.
QString newMediaName(const QString& prefix, const QString& extension);
// Those that the shop's records name.
QSet<QString> mediaNamedIn(const ShopData& shop);
