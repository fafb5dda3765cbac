#include "ui/frame/person.h"
#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/shared/initials.h"
#include "ui/shop/open.h"
#include "ui/today/whats_new.h"

Element personMenu() {
    const QString name = store->actor().isEmpty() ? store->settings.businessName : store->actor();
    const auto open = [] {
        MenuItems items;
        if (store->lockEnabled())
            items.push_back({tr("Lock (switch user)"), [] { shopKeeper().signOut(); }, "lock_outline"});
        items.push_back({tr("Settings"), [] { openPage(settingsPage); }, "settings"});
        items.push_back({tr("What's new"), showWhatsNew, "auto_awesome"});
        showMenu(std::move(items));
    };
    return press(row({text(initials(name)).font(12, theme::bold).color(0xFF14162E)}).along(Along::center))
        .look({.fill = theme::paleLavender, .radius = 16})
        .size(32, 32)
        .label(name.isEmpty() ? tr("Settings") : name)
        .tip(name.isEmpty() ? tr("Settings") : name)
        .name("person-menu")
        .onTap(open);
}
