#pragma once

#include "ui/kit/keys.h"
#include "ui/kit/menu.h"

// What may lie on top while a command is chosen: the system's menus are there all the time.
enum class Over {
    frame,
    record, // or the page of a record, where one can check in a device too
    job,    // or the page of the job in focus
    all,
};

// One command of the menus, with its one key: the menu shows it and the frame listens to it.
struct Command {
    QString label;
    QKeySequence keys;
    Action act;
    Over over = Over::frame;
    bool enabled = true;
    bool apart = false; // after a dividing line
};
struct CommandMenu {
    QString title;
    std::vector<Command> commands;
};

struct FrameActions {
    std::function<void()> toggleSidebar;
    bool sidebarShown = false;
};
std::vector<CommandMenu> frameMenus(const FrameActions& frame);

#ifdef Q_OS_MACOS
constexpr bool hasSystemMenus = true;
#else
constexpr bool hasSystemMenus = false;
#endif
void tellSystemMenus(const std::vector<CommandMenu>& menus); // none: no shop is on the screen
Element menuBar(const std::vector<CommandMenu>& menus);      // in the window, where the system has none
void openFirstMenu();                                        // by keyboard, where they stand in the window
std::vector<Key> keysOf(const std::vector<CommandMenu>& menus);
