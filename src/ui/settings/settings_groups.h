#pragma once

#include "ui/kit/element.h"
#include "ui/kit/theme.h"
#include "ui/shop/open.h"

#include <QStringList>
#include <functional>

// One group of the settings page.
struct SettingsGroup {
    SettingsTopic topic;
    QString icon;
    QRgb color;
    QString title, subtitle;
    QStringList keywords; // what the search finds it by
    std::function<Elements()> panels;
    int block; // groups of one block stand in one card
};

// In the language of this moment.
std::vector<SettingsGroup> settingsGroups();

// The keywords in which a search occurs, and whether the group is found at all.
struct SettingsHits {
    bool found = false;
    QStringList keywords;
};
SettingsHits searchGroup(const SettingsGroup& group, const QString& search);
