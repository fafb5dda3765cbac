#include "ui/frame/person.h"
#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/shop/open.h"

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

Element personMenu() {
    const QString name = store->actor().isEmpty() ? store->settings.businessName : store->actor();
    const auto open = [] {
        MenuItems items;
        if (store->lockEnabled())
            items.push_back({tr("Lock (switch user)"), [] { shopKeeper().signOut(); }, "lock_outline"});
        items.push_back({tr("Settings"), [] { openPage(settingsPage); }, "settings"});
        showMenu(std::move(items));
    };
    return press(row({text(initials(name)).font(12, theme::bold).color(0xFF14162E)}).along(Along::center))
        .look({.fill = 0xFFC9CBFF, .radius = 16})
        .size(32, 32)
        .label(name.isEmpty() ? tr("Settings") : name)
        .tip(name.isEmpty() ? tr("Settings") : name)
        .name("person-menu")
        .onTap(open);
}
