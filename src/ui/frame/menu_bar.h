#pragma once

#include "ui/kit/keys.h"
#include "ui/kit/menu.h"

// One command of the menus, with its one key: the menu shows it and the frame listens to it.
struct Command {
    QString label;
    QKeySequence keys;
    Action act;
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

// Where the system has a menu bar of its own, they go there and this is empty; elsewhere it stands in the
// window, if that is wide.
Element menuBar(const std::vector<CommandMenu>& menus, bool wide);
void openFirstMenu(); // by keyboard, where they stand in the window
std::vector<Key> keysOf(const std::vector<CommandMenu>& menus);
