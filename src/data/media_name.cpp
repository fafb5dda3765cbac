#include "data/media_name.h"

#include "data/shop_data.h"
#include "models/new_id.h"

#include <QRegularExpression>

static constexpr int longestName = 160, longestPrefix = 100, longestExtension = 10;

bool isSafeMediaName(const QString& name) {
    static const QRegularExpression safe("\\A[A-Za-z0-9_-][A-Za-z0-9_.-]*\\z");
    return name.size() <= longestName && safe.match(name).hasMatch();
}

QString newMediaName(const QString& prefix, const QString& extension) {
    static const QRegularExpression notInPrefix("[^A-Za-z0-9_-]"), notInExtension("[^A-Za-z0-9]");
    QString start = prefix, end = extension;
    start = start.remove(notInPrefix).left(longestPrefix);
    end = end.remove(notInExtension).toLower();
    if (end.isEmpty() || end.size() > longestExtension) end = "bin";
    return start + '_' + newId() + '.' + end;
}

QSet<QString> mediaNamedIn(const ShopData& shop) {
    QSet<QString> names{shop.settings.logoFile};
    const auto add = [&](const std::optional<QString>& file) {
        if (file) names << *file;
    };
    for (const auto& job : shop.jobs)
        for (const QString& file : job->mediaFiles()) names << file;
    for (const auto& purchase : shop.purchases) add(purchase->photo);
    for (const auto& manual : shop.manuals) add(manual->file);
    for (const auto& used : shop.usedDevices) add(used->signature);
    return names;
}
