#pragma once

#include "ui/kit/field.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shop/open.h"

#include <QObject>

struct SettingsGroup;

// Everything that the shop can set, in groups that can be searched.
class SettingsPage : public View {
public:
    SettingsPage();

private:
    Element build() override;
    Element limited();
    Element groupList(const std::vector<SettingsGroup>& groups, std::optional<SettingsTopic> selected);
    Element groupRow(const SettingsGroup& group, const QString& below, bool selected);
    Element detail(const SettingsGroup& group, bool withBack);
    void open(std::optional<SettingsTopic> group);
    void openFound(const SettingsGroup& group);

    std::optional<SettingsTopic> opened;
    FieldText search;
    Scroller detailScroller;
    QObject soon;
};
