#include "data/media_name.h"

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
