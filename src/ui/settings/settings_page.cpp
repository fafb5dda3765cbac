#include "ui/settings/settings_page.h"
#include "data/store.h"
#include "ui/kit/controls.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/settings/panels.h"
#include "ui/settings/settings_groups.h"

#include <QTimer>

SettingsPage::SettingsPage()
    : opened(settingsWanted.take()) {
    follow(*store);
    follow(settingsWanted, [this] {
        if (const auto group = settingsWanted.take()) open(group);
    });
}

void SettingsPage::open(std::optional<SettingsTopic> group) {
    opened = group;
    refresh();
}

static Element header() {
    return pageHeader(tr("Settings"), tr("Business details, reports, team and data")).inToolbar();
}

// Opens what the search has found, at its place on the page.
void SettingsPage::openFound(const SettingsGroup& group) {
    open(group.topic);
    if (search.isBlank()) return;
    const QString words = searchGroup(group, search.text()).keywords.value(0, search.trimmed());
    QTimer::singleShot(0, &soon, [this, words] { detailScroller.toWords(words); });
}

Element SettingsPage::build() {
    if (!store->can(Permission::prices)) return limited();
    const auto groups = settingsGroups();
    const auto chosen =
        std::find_if(groups.begin(), groups.end(), [&](const auto& g) { return g.topic == opened; });
    const bool wide = isWide(), one = !wide && chosen != groups.end();
    const SettingsGroup& shown = chosen == groups.end() ? groups.front() : *chosen;
    Elements parts;
    if (!one) {
        auto all =
            column({groupList(groups, wide ? std::optional(shown.topic) : std::nullopt)}).key("groups");
        if (wide)
            all.width(windowWidth() >= 1200 ? 380 : 300);
        else
            all.grow();
        parts.push_back(all);
    }
    if (wide) parts.push_back(box({}).look({.fill = theme::line}).width(1));
    if (wide || one) parts.push_back(column({detail(shown, one)}).key("detail").grow());
    return withKeys({{Qt::Key_Escape, [this] { open(std::nullopt); }, [one] { return one; }}},
                    row(std::move(parts)).gap(0).across(Across::stretch));
}

Element SettingsPage::groupList(const std::vector<SettingsGroup>& groups,
                                std::optional<SettingsTopic> selected) {
    const QString wanted = search.trimmed();
    Elements all{
        header(),
        field(tr("Search settings"), search).icon("search").onChange([this](const QString&) { refresh(); })};
    std::vector<Elements> blocks;
    int block = -1;
    for (const SettingsGroup& group : groups) {
        const SettingsHits hits = searchGroup(group, wanted);
        if (!hits.found) continue;
        const int own = wanted.isEmpty() ? group.block : 0;
        if (std::exchange(block, own) != own) blocks.emplace_back();
        Elements& rows = blocks.back();
        if (!rows.empty()) rows.push_back(padded({62, 0, 14, 0}, hairline()));
        const bool byKeyword = !wanted.isEmpty() && !hits.keywords.isEmpty();
        rows.push_back(groupRow(group, byKeyword ? hits.keywords.mid(0, 3).join(" · ") : group.subtitle,
                                group.topic == selected));
    }
    for (Elements& rows : blocks) all.push_back(panel(column(std::move(rows)), 6));
    if (blocks.empty())
        all.push_back(
            text(tr("No settings match \"{query}\".", {{"query", wanted}})).color(theme::secondary));
    const int side = isWide() && windowWidth() < 1200 ? 16 : pagePadding(); // long words need the room
    return scroll(column(std::move(all)).gap(16).padding(side, pagePadding())).key("groups");
}

Element SettingsPage::groupRow(const SettingsGroup& group, const QString& below, bool selected) {
    const auto tile =
        box(centered(icon(group.icon, 20))).look({.fill = group.color, .radius = 10}).size(34, 34);
    const Look look{.fill = selected ? theme::at(0.2, theme::indigo) : 0, .radius = 22};
    return press(row({tile,
                      column({text(group.title).font(15, theme::semibold),
                              text(below).font(12.5).color(theme::secondary).lineHeight(1.35)})
                          .grow(),
                      icon("chevron_right", 20, theme::secondary)}))
        .looks(look, {.fill = selected ? look.fill : 0x0AFFFFFF, .radius = 22})
        .padding(14, 12)
        .role(Role::tab, selected)
        .key(QString::number(int(group.topic)))
        .name(QString("settings-group-%1").arg(int(group.topic)))
        .onTap([this, group] { openFound(group); });
}

Element SettingsPage::detail(const SettingsGroup& group, bool withBack) {
    Elements all;
    if (withBack) {
        all.push_back(row({textButton(
            tr("Settings"), [this] { open(std::nullopt); }, "chevron_left")}));
        all.push_back(pageHeader(group.title, group.subtitle).inToolbar());
    } else
        all.push_back(padded(
            {0, 0, 0, 4},
            column(
                {heading(group.title).font(24, theme::semibold, -0.5),
                 text(group.subtitle).color(theme::secondary).news(group.title + ", " + group.subtitle)})));
    for (Element& one : group.panels()) all.push_back(std::move(one));
    return scroll(column(std::move(all)).gap(16).padding(pagePadding(), pagePadding()))
        .with(detailScroller)
        .key(group.title);
}

// For who may not change prices and settings.
Element SettingsPage::limited() {
    const auto why = tr("Other settings need the permission \"{permission}\". Ask the owner.",
                        {{"permission", labelOf(Permission::prices)}});
    return scroll(
        column({header(), languagePanel(),
                panel(row({icon("lock_outline", 20, theme::secondary), text(why).grow()})), aboutPanel()})
            .gap(16)
            .padding(pagePadding(), pagePadding()));
}
