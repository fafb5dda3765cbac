#include "ui/shared/initials.h"

#include <QStringList>
#include <QTextBoundaryFinder>

static QString firstCharacters(const QString& text, int count) {
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    while (count-- > 0 && finder.toNextBoundary() >= 0) {
    }
    return text.left(finder.position() < 0 ? text.size() : finder.position());
}

QString initials(const QString& name) {
    const QStringList parts = name.simplified().split(' ', Qt::SkipEmptyParts);
    if (parts.isEmpty()) return "·";
    if (parts.size() == 1) return firstCharacters(parts[0], 2).toUpper();
    return (firstCharacters(parts.first(), 1) + firstCharacters(parts.last(), 1)).toUpper();
}
