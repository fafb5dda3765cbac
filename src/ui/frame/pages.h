#pragma once

#include "models/staff_profile.h"
#include "ui/kit/element.h"
#include "ui/shop/open.h"

#include <QKeySequence>
#include <optional>
#include <span>
#include <vector>

// A page of the main frame. Sidebar, menus, keys, rights and the narrow window's bar all read this row.
struct PageRow {
    PageIndex page;
    const char* group; // its heading in the sidebar; none: at the sidebar's foot
    const char *icon, *label;
    Element (*make)();
    Qt::Key key = {}; // opens it, with the command key
    bool inMenu = false, inNarrowBar = false;
    std::optional<Permission> needs = {};
    const char* inSidebar = nullptr; // in place of the label
};
// In their order.
std::span<const PageRow> allPages();
std::vector<const PageRow*> visiblePages(); // for who is signed in
// This page, or the first one when it isn't for who is signed in.
const PageRow& pageOrHome(PageIndex page);
QKeySequence keyOf(const PageRow& page);
