#pragma once

#include "ui/kit/box.h"

// One line of a menu.
struct MenuItem {
    template <class F>
    MenuItem(const QString& label, F act, const QString& icon = {})
        : label(label)
        , icon(icon)
        , act(action(std::move(act))) {}

    MenuItem& keys(const QString& shown) { return shortcut = shown, *this; } // "⌘R", as it is shown
    MenuItem& enabled(bool v) { return works = v, *this; }
    MenuItem& chosen(bool v = true) { return isChosen = v, *this; }
    MenuItem& danger(bool v = true) { return dangerous = v, *this; }
    MenuItem& iconColor(QRgb v) { return ink = v, *this; }
    MenuItem& apart(bool v = true) { return lineAbove = v, *this; } // after a dividing line

    QString label, icon, shortcut;
    Action act;
    QRgb ink = theme::secondary; // of the icon
    bool works = true, isChosen = false, dangerous = false, lineAbove = false;
};
using MenuItems = std::vector<MenuItem>;

// Opens a menu from within an action: under the control that was pressed, or at the mouse when it was
// right-clicked. It is walked with the arrows or by typing the beginning of a label.
//     iconButton("more_vert", tr("More"), [this] { showMenu({{tr("Rename"), [this] { return rename(); }}});
//     })
struct MenuOptions {
    bool asWide = false; // as the control it hangs from
    bool inBar = false;  // a press on a neighbour of that control opens the neighbour's menu at once
    std::function<void(int)> aside = {}; // to the menu before it (-1) or after it (1), with Left and Right
};
void showMenu(MenuItems items, MenuOptions options = {});
