#include "ui/job/check_groups.h"
#include "l10n/l10n.h"
#include "ui/job/edit_checks.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/shared/looks.h"
#include "ui/shared/status_toggle.h"

#include <QHash>

// --- Groups ---

QList<CheckGroup> groupsOf(const QList<CheckResult>& checks) {
    QList<CheckGroup> groups;
    for (const CheckResult& check : checks) {
        if (check.automated && check.status == CheckStatus::info) continue;
        const CheckGroup own{check.automated, check.category, {}};
        auto group = std::ranges::find_if(groups, [&](const auto& one) { return one.isSame(own); });
        if (group == groups.end()) group = groups.insert(groups.end(), own);
        group->checks << check;
    }
    return groups;
}

int CheckGroup::done() const {
    return int(std::ranges::count_if(
        checks, [](const CheckResult& check) { return check.status != CheckStatus::notTested; }));
}

QRgb CheckGroup::color() const {
    for (const CheckStatus worst : {CheckStatus::fail, CheckStatus::warn, CheckStatus::notTested})
        if (std::ranges::find(checks, worst, &CheckResult::status) != checks.end()) return checkColor(worst);
    return checkColor(CheckStatus::pass);
}

QString CheckGroup::icon() const {
    static const QHash<QString, QString> icons{{"power", "power_settings_new"},
                                               {"display", "monitor"},
                                               {"battery", "battery_charging_full"},
                                               {"cameras", "photo_camera"},
                                               {"camera", "photo_camera"},
                                               {"imaging", "photo_camera"},
                                               {"lens", "camera"},
                                               {"audio", "volume_up"},
                                               {"output", "volume_up"},
                                               {"outputs", "volume_up"},
                                               {"inputs", "input"},
                                               {"inputs / outputs", "input"},
                                               {"controls", "tune"},
                                               {"connectivity", "wifi"},
                                               {"link", "wifi"},
                                               {"sensors", "sensors"},
                                               {"biometrics", "fingerprint"},
                                               {"storage", "storage"},
                                               {"media", "storage"},
                                               {"thermal", "thermostat"},
                                               {"security", "security"},
                                               {"drive", "rotate_right"},
                                               {"tonearm", "album"},
                                               {"flight", "flight"},
                                               {"brakes", "electric_scooter"},
                                               {"wheels", "electric_scooter"},
                                               {"frame", "electric_scooter"},
                                               {"lights", "lightbulb"},
                                               {"condition", "auto_awesome"},
                                               {"custom", "add_task"}};
    return icons.value(category.toLower(), "checklist");
}

// --- Tiles ---

static Element tile(const CheckGroup& group, bool chosen, Action choose) {
    const QRgb color = group.color();
    QString name = trLabel(group.category);
    if (group.automated) name += " ·  " + tr("scan");
    const Look look{.fill = chosen ? theme::at(0.16, theme::lavender) : 0x09FFFFFF,
                    .border = chosen ? theme::at(0.6, theme::lavender) : 0x14FFFFFF,
                    .radius = 14};
    Look hovered = look;
    if (!chosen) hovered.border = theme::at(0.2, theme::white);
    const QString count = QString("%1/%2").arg(group.done()).arg(group.checks.size());
    return press(row({icon(group.icon(), 22, color),
                      column({text(name).font(13, theme::medium).lineHeight(1.3).cut(),
                              text(count).font(15, theme::semibold).lineHeight(1.3).color(color)})
                          .grow()})
                     .gap(11))
        .looks(look, hovered)
        .padding(12, 8)
        .minHeight(54)
        .grow()
        .role(Role::checkBox, chosen)
        .onTap(std::move(choose));
}

// Rows as equally filled as they can be, which share the height.
Element groupTiles(const QList<CheckGroup>& groups, const CheckGroup* chosen,
                   std::function<void(const CheckGroup&)> choose) {
    if (groups.isEmpty()) return {};
    const std::optional<CheckGroup> focus = chosen ? std::optional(*chosen) : std::nullopt;
    return byWidth([=](int width) -> Element {
        constexpr int gap = 8, least = 150;
        const int count = int(groups.size()),
                  most = std::max(1, (width + gap) / (theme::scaled(least) + gap));
        const int rows = (count + most - 1) / most, columns = (count + rows - 1) / rows;
        Elements lines;
        for (int first = 0; first < count; first += columns) {
            Elements tiles;
            for (int i = first; i < first + columns; ++i)
                tiles.push_back(i < count ? tile(groups[i], focus && focus->isSame(groups[i]),
                                                 [choose, group = groups[i]] { choose(group); })
                                          : Element(fill()));
            lines.push_back(row(std::move(tiles)).gap(gap).across(Across::stretch).grow());
        }
        return column(std::move(lines)).gap(gap);
    });
}

// --- Cards ---

static Element checkRow(const QString& jobId, const CheckResult& check, int width) {
    const bool critical = check.weight >= 5;
    const QString label = trLabel(check.label);
    Elements words{text(label).lineHeight(1.35).grow()};
    if (critical) words.insert(words.begin(), icon("priority_high", 16, theme::gold).width(10));
    Elements lines{row(std::move(words)).gap(2).across(Across::start)};
    if (!check.detail.isEmpty())
        lines.push_back(text(check.detail).font(12.5).lineHeight(1.3).color(theme::at(0.65, theme::white)));
    const auto about = press(column(std::move(lines)).along(Along::center))
                           .looks({.radius = 8}, {.fill = 0x0AFFFFFF, .radius = 8})
                           .padding(0, 5)
                           .reach(8)
                           .minHeight(44)
                           .label(label + (check.detail.isEmpty() ? QString() : ": " + check.detail))
                           .tip(critical ? tr("Critical") : QString())
                           .onTap([=] { return editCheck(jobId, check); });
    const Element status = check.status == CheckStatus::info
                               ? Element(pill(labelOf(check.status), checkColor(check.status)))
                               : statusToggle(check.status, [=](CheckStatus to) {
                                     changeCheck(jobId, check, [to](CheckResult& own) { own.status = to; });
                                 });
    const QString key = check.key + check.label;
    if (width < theme::scaled(430)) return column({about, status}).gap(2).padding({0, 0, 0, 10}).key(key);
    return row({column({about}).grow(), status}).gap(16).key(key);
}

static Element card(const QString& jobId, const CheckGroup& group) {
    const QRgb ink = group.automated ? theme::lavender : theme::secondary;
    const QString name = (group.automated ? tr("Live scan") + " · " : QString()) + trLabel(group.category);
    const auto head =
        row({icon(group.icon(), 18, ink), heading(name.toUpper()).font(12, theme::semibold, 0.5).color(ink),
             box({}).look({.fill = group.color(), .radius = 4}).size(8, 8)})
            .gap(9)
            .padding({0, 0, 0, 4});
    const auto rows = byWidth([=](int width) -> Element {
        return column(
            each(group.checks, [&](const CheckResult& check) { return checkRow(jobId, check, width); }));
    });
    return panel(column({head, rows}))
        .padding({22, 14, 22, 10})
        .key(QString(group.automated ? "scan|" : "|") + group.category);
}

Element groupCards(const QString& jobId, const QList<CheckGroup>& groups, bool inTwoColumns) {
    Elements sides[2];
    qsizetype heights[2]{};
    for (const CheckGroup& group : groups) {
        const int side = inTwoColumns && heights[1] < heights[0];
        sides[side].push_back(card(jobId, group));
        heights[side] += group.checks.size() + 2;
    }
    if (!inTwoColumns) return column(std::move(sides[0])).gap(12);
    return row({column(std::move(sides[0])).gap(12).grow(), column(std::move(sides[1])).gap(12).grow()})
        .across(Across::start);
}
