#include "ui/frame/menu_bar.h"
#include "data/store.h"
#include "ui/documents/job_papers.h"
#include "ui/frame/global_search.h"
#include "ui/frame/pages.h"
#include "ui/frame/shortcuts.h"
#include "ui/job/job_actions.h"
#include "ui/job/job_page.h"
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
    menus.push_back(
        {"Quelmo",
         {{tr("Settings…"), keyOf(pageOrHome(settingsPage)), to(settingsPage)},
          {tr("Lock"), {}, signOut, Over::record, locks, true},
          {tr("Switch person…"), {}, signOut, Over::record, locks},
          {tr("Quit Quelmo"), appKey(Qt::Key_Q), [] { QCoreApplication::quit(); }, Over::all, true, true}}});
    menus.push_back(
        {tr("File"),
         {{tr("Check in a device…"), checkInKey(), action([] { return startNewJob({}); }), Over::record},
          {tr("Sell…"), {}, to(counterPage), Over::frame, canOpenPage(counterPage)},
          {tr("Collect…"), {}, action([] { return showGlobalSearch(); }), Over::record},
          {tr("Print label"), appKey(Qt::Key_P), action([id] { return printJobLabel(id); }), Over::job,
           job != nullptr, true}}});
    const bool inRepair = job && (job->status == JobStatus::repairing || job->status == JobStatus::testing);
    const bool isAsked = job && job->status == JobStatus::awaitingApproval;
    const auto write = [id](MessageKind kind) { return action([=] { return writeMessage(id, kind); }); };
    menus.push_back({tr("Job"),
                     {{tr("Mark ready"), appKey(Qt::Key_R),
                       action([id] { return changeStatus(id, JobStatus::ready); }), Over::job, inRepair},
                      {tr("Message customer…"), {}, write(MessageKind::custom), Over::job, job != nullptr},
                      {tr("Send quote again"), {}, write(MessageKind::quote), Over::job, isAsked},
                      {tr("Cancel job…"),
                       {},
                       action([id] { return cancelJob(id); }),
                       Over::job,
                       job && isOpen(job->status),
                       true}}});

    std::vector<Command> view{
        {frame.sidebarShown ? tr("Hide sidebar") : tr("Show sidebar"), sidebarKey(), frame.toggleSidebar},
        {uiPrefs().detailsHidden() ? tr("Show job details") : tr("Hide job details"), detailsKey(),
         [] { uiPrefs().setDetailsHidden(!uiPrefs().detailsHidden()); }}};
    bool first = true;
    for (const PageRow& row : allPages())
        if (row.inMenu)
            view.push_back({tr(row.label), keyOf(row), to(row.page), Over::frame, canOpenPage(row.page),
                            std::exchange(first, false)});
    menus.push_back({tr("View"), std::move(view)});
    return menus;
}

std::vector<Key> keysOf(const std::vector<CommandMenu>& menus) {
    std::vector<Key> keys;
    for (const CommandMenu& menu : menus)
        for (const Command& command : menu.commands)
            if (command.enabled && !command.keys.isEmpty()) keys.push_back({command.keys, command.act});
    return keys;
}

#ifdef Q_OS_MACOS

void openFirstMenu() {} // the system has a key for it

Element menuBar(const std::vector<CommandMenu>&) { return {}; }

static bool isReached(const Command& command) {
    if (command.over == Over::all) return true;
    const Window* window = Window::current();
    if (!window || !window->isVisible()) return false;
    if (!window->isCovered()) return true;
    if (!window->takes(checkInKey()[0])) return false; // the lock, or what waits for an answer
    const Ref<Job> job = focusedJob().job();
    return command.over == Over::record || (command.over == Over::job && job && isJobPageSeen(job->id));
}

// The commands of all entries, in their order.
static std::vector<Command> commands;

// One for every window. The entries are made once and only change: some stand in places that the system has
// for them, and would take these along.
static std::vector<QAction*> newMenuBar(const std::vector<CommandMenu>& menus) {
    auto* bar = new QMenuBar;
    std::vector<QAction*> entries;
    for (const CommandMenu& one : menus) {
        auto* menu = new QMenu(one.title, bar);
        for (const Command& command : one.commands) {
            auto* entry = new QAction(command.label, menu);
            // What belongs into the program's own menu, which the system would guess from the words.
            entry->setMenuRole(&one != &menus.front()              ? QAction::NoRole
                               : &command == &one.commands.front() ? QAction::PreferencesRole
                               : &command == &one.commands.back()  ? QAction::QuitRole
                                                                   : QAction::ApplicationSpecificRole);
            QObject::connect(entry, &QAction::triggered, [at = entries.size()] {
                const Command now = commands[at]; // a copy: what it does may change the menus
                if (isReached(now)) perform(now.act);
            });
            if (command.apart) menu->addSeparator();
            menu->addAction(entry);
            entries.push_back(entry);
        }
        bar->addMenu(menu);
    }
    return entries;
}

void tellSystemMenus(const std::vector<CommandMenu>& menus) {
    static std::vector<QAction*> entries;
    for (size_t at = 0; menus.empty() && at < entries.size(); ++at)
        entries[at]->setEnabled(commands[at].over == Over::all);
    if (menus.empty()) return;
    if (entries.empty()) entries = newMenuBar(menus);
    commands.clear();
    for (const CommandMenu& menu : menus)
        for (const Command& command : menu.commands) {
            QAction* entry = entries[commands.size()];
            static_cast<QMenu*>(entry->parent())->setTitle(menu.title);
            entry->setText(command.label);
            entry->setShortcut(command.keys);
            entry->setEnabled(command.enabled);
            commands.push_back(command);
        }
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

void tellSystemMenus(const std::vector<CommandMenu>&) {}

Element menuBar(const std::vector<CommandMenu>& menus) {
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
