#include "ui/frame/menu_bar.h"
#include "data/store.h"
#include "ui/documents/job_papers.h"
#include "ui/frame/global_search.h"
#include "ui/frame/pages.h"
#include "ui/frame/shortcuts.h"
#include "ui/job/job_actions.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"
#include "ui/kit/window.h"
#include "ui/shop/change_status.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/ui_prefs.h"

#include <QApplication>
#include <QMenuBar>

std::vector<CommandMenu> frameMenus(const FrameActions& frame) {
    const bool locks = store->lockEnabled();
    const auto to = [](PageIndex page) { return Action([page] { openPage(page); }); };
    const auto signOut = [] { shopKeeper().signOut(); };

    const Ref<Job> job = focusedJob().job();
    const QString id = job ? job->id : QString();

    std::vector<CommandMenu> menus;
    menus.push_back({"Quelmo",
                     {{tr("Settings…"), keyOf(pageOrHome(settingsPage)), to(settingsPage)},
                      {tr("Lock"), {}, signOut, locks, true},
                      {tr("Switch person…"), {}, signOut, locks},
                      {tr("Quit Quelmo"), appKey(Qt::Key_Q), [] { QCoreApplication::quit(); }, true, true}}});
    menus.push_back({tr("File"),
                     {{tr("Check in a device…"), checkInKey(), action([] { return startNewJob({}); })},
                      {tr("Sell…"), {}, to(counterPage), canOpenPage(counterPage)},
                      {tr("Collect…"), {}, action([] { return showGlobalSearch(); })},
                      {tr("Print label"), appKey(Qt::Key_P), action([id] { return printJobLabel(id); }),
                       job != nullptr, true}}});
    const bool inRepair = job && (job->status == JobStatus::repairing || job->status == JobStatus::testing);
    menus.push_back({tr("Job"),
                     {{tr("Mark ready"), appKey(Qt::Key_R),
                       action([id] { return changeStatus(id, JobStatus::ready); }), inRepair},
                      {tr("Message customer…"),
                       {},
                       action([id] { return writeMessage(id, MessageKind::custom); }),
                       job != nullptr},
                      {tr("Send quote again"),
                       {},
                       action([id] { return writeMessage(id, MessageKind::quote); }),
                       job && job->status == JobStatus::awaitingApproval},
                      {tr("Cancel job…"),
                       {},
                       action([id] { return cancelJob(id); }),
                       job && isOpen(job->status),
                       true}}});

    std::vector<Command> view{
        {frame.sidebarShown ? tr("Hide sidebar") : tr("Show sidebar"), sidebarKey(), frame.toggleSidebar},
        {uiPrefs().detailsHidden() ? tr("Show job details") : tr("Hide job details"), detailsKey(),
         [] { uiPrefs().setDetailsHidden(!uiPrefs().detailsHidden()); }}};
    bool first = true;
    for (const PageRow& row : allPages())
        if (row.inMenu)
            view.push_back({tr(row.label), keyOf(row), to(row.page), canOpenPage(row.page),
                            std::exchange(first, false)});
    menus.push_back({tr("View"), std::move(view)});
    return menus;
}

std::vector<Key> keysOf([[maybe_unused]] const std::vector<CommandMenu>& menus) {
    std::vector<Key> keys;
#ifndef Q_OS_MACOS // there the menu bar takes them
    for (const CommandMenu& menu : menus)
        for (const Command& command : menu.commands)
            if (command.enabled && !command.keys.isEmpty()) keys.push_back({command.keys, command.act});
#endif
    return keys;
}

#ifdef Q_OS_MACOS

void openFirstMenu() {} // the system has a key for it

// One for every window. It is made anew only when other words stand in it: somebody may be looking at it.
Element menuBar(const std::vector<CommandMenu>& menus, bool) {
    static QMenuBar* const bar = new QMenuBar;
    static std::vector<CommandMenu> now;
    static QStringList shown;
    now = menus;
    QStringList words;
    for (const CommandMenu& menu : menus) {
        words += menu.title;
        for (const Command& command : menu.commands)
            words += command.label + command.keys.toString() + (command.enabled ? '+' : '-');
    }
    if (std::exchange(shown, words) == words) return {};

    for (QMenu* old : bar->findChildren<QMenu*>()) old->deleteLater();
    bar->clear();
    for (size_t m = 0; m < menus.size(); ++m) {
        QMenu* menu = bar->addMenu(menus[m].title);
        for (size_t c = 0; c < menus[m].commands.size(); ++c) {
            const Command& command = menus[m].commands[c];
            const bool quits = m == 0 && c + 1 == menus[m].commands.size();
            if (command.apart) menu->addSeparator();
            QAction* entry = menu->addAction(command.label, [m, c, quits] {
                // Like the keys of a page: not while a dialog or the lock lies over it.
                const Window* window = Window::current();
                const bool reached = window && window->isVisible() && !window->isCovered();
                if (quits || reached) perform(Action(now[m].commands[c].act));
            });
            // What belongs into the program's own menu, which the system would guess from the words.
            entry->setMenuRole(m > 0    ? QAction::NoRole
                               : c == 0 ? QAction::PreferencesRole
                               : quits  ? QAction::QuitRole
                                        : QAction::ApplicationSpecificRole);
            entry->setShortcut(command.keys);
            entry->setEnabled(command.enabled);
        }
    }
    return {};
}

#else

// F10 opens the first menu; from there Left and Right lead to its neighbours.
static std::vector<Focus>& menuTitles() {
    static std::vector<Focus> titles;
    return titles;
}
void openFirstMenu() {
    if (!menuTitles().empty()) menuTitles().front().press();
}

Element menuBar(const std::vector<CommandMenu>& menus, bool wide) {
    if (!wide) return {};
    Elements titles;
    const int count = int(menus.size());
    menuTitles().resize(menus.size());
    for (int i = 0; i < count; ++i) {
        const CommandMenu& menu = menus[size_t(i)];
        const auto aside = [i, count](int side) { menuTitles()[size_t((i + side + count) % count)].press(); };
        const auto open = [menu, aside] {
            MenuItems items;
            for (const Command& command : menu.commands) {
                MenuItem item(command.label, command.act);
                items.push_back(
                    item.keys(shortcutText(command.keys)).enabled(command.enabled).apart(command.apart));
            }
            showMenu(std::move(items), {.inBar = true, .aside = aside});
        };
        titles.push_back(
            press(text(menu.title).font(12.5, menu.title == "Quelmo" ? theme::semibold : theme::regular))
                .padding(10, 0)
                .height(theme::scaled(24))
                .role(Role::menuItem)
                .focusable(false)
                .focus(menuTitles()[size_t(i)])
                .look({.radius = 6})
                .onTap(open));
    }
    return box(column({row(std::move(titles)).gap(0).padding(6, 0).height(theme::scaled(27)),
                       box({}).look({.fill = theme::line}).height(1)}))
        .look({.fill = theme::black})
        .name("menu-bar");
}

#endif
