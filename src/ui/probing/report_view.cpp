#include "ui/probing/report_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/selectable.h"
#include "ui/probing/status_colors.h"

namespace {

Element batteryRing(std::optional<int> health) {
    const QRgb color = colorOf(batteryHealthStatus(health));
    const QString shown = health ? QString("%1%").arg(*health) : QString("–");
    return ring(
        health, color, 84,
        column({text(shown).font(21, theme::extrabold).color(color).lineHeight(1.15),
                text(tr("Battery").toUpper()).font(9.5, theme::semibold, 0.6).color(theme::secondary)})
            .across(Across::center));
}

Element head(const DeviceReport& report) {
    QStringList about{report.osVersion, report.storage,
                      report.serial.isEmpty() ? QString() : tr("S/N {serial}", {{"serial", report.serial}})};
    about.removeAll("");
    const RowStatus worst = report.problems()    ? RowStatus::fail
                            : report.attention() ? RowStatus::attention
                                                 : RowStatus::normal;
    return row({column({text(report.model).font(24, theme::bold, -0.3).lineHeight(1.25), space(2),
                        text(about.join(" · ")).color(theme::secondary), space(10),
                        row({pill(report.verdict(), colorOf(worst))})})
                    .grow(),
                batteryRing(report.batteryHealth)});
}

constexpr int penWidth = 18;

Element rowView(const ReportRow& shown, bool withPens, std::function<void()> confirm) {
    const QString value = trLabel(shown.value);
    Elements parts{text(trLabel(shown.label)).font(13).color(theme::secondary).width(withPens ? 164 : 140),
                   shown.confirm ? Element(text(value).font(13).grow())
                                 : Element(selectable(value).font(13).grow())};
    if (shown.status != RowStatus::info) parts.push_back(pill(labelOf(shown.status), colorOf(shown.status)));
    if (shown.confirm)
        parts.push_back(icon("edit", penWidth, theme::at(0.6, theme::white)));
    else if (withPens)
        parts.push_back(space(penWidth)); // all statuses stand below one another
    const Element line = row(std::move(parts)).padding(0, 4).minHeight(shown.confirm ? 44 : 32);
    if (!shown.confirm) return column({line, hairline()});
    return column({press(line).reach(10).label(trLabel(shown.label) + ": " + value).onTap(std::move(confirm)),
                   hairline()});
}

Element sectionView(const ReportSection& section, bool withPens, std::function<void(int row)> confirm) {
    Elements lines{
        text(trLabel(section.title).toUpper()).font(12, theme::semibold, 0.7).color(theme::lavender),
        space(6)};
    for (int i = 0; i < section.rows.size(); ++i)
        lines.push_back(rowView(section.rows[i], withPens, [=] { confirm(i); }));
    return padded({0, 30, 0, 0}, column(std::move(lines)));
}

} // namespace

Element reportView(const DeviceReport& report, std::function<void(int, int)> confirm) {
    const auto sections = [=](int from, int to, bool withPens) {
        Elements shown;
        for (int i = from; i < to; ++i)
            shown.push_back(sectionView(report.sections[i], withPens, [=](int row) { confirm(i, row); }));
        return column(std::move(shown));
    };
    // The phone and its battery, and beside them what else there is to judge.
    const int all = int(report.sections.size()), first = std::min(all, 2);
    const auto body = [=](int width) -> Element {
        if (width < 840) return sections(0, all, true);
        return row({sections(0, first, false).grow(5), sections(first, all, true).grow(9)})
            .gap(32)
            .across(Across::start);
    };
    return panel(column({head(report), byWidth(body)}), 22);
}

Task<std::optional<ReportRow>> askAboutPart(ReportRow part) {
    static const std::vector<std::pair<const char*, RowStatus>> answers{
        {trLater("Original / genuine"), RowStatus::normal},
        {trLater("Replaced with genuine part"), RowStatus::attention},
        {trLater("Unknown or non-genuine part"), RowStatus::fail},
        {trLater("Not checked"), RowStatus::unknown}};
    const auto question = [part](const LeaveWith<ReportRow>& leave) {
        Elements rows;
        for (const auto& [answer, status] : answers) {
            ReportRow answered = part;
            answered.status = status;
            answered.value = status == RowStatus::unknown ? trLater("Not confirmed") : answer;
            const Element dot = box({}).look({.fill = colorOf(status), .radius = 5}).size(10, 10);
            rows.push_back(listRow({.leading = dot, .title = tr(answer)}).padding(0, 8).reach(10).onTap([=] {
                leave(answered);
            }));
        }
        return dialogPanel({.title = trLabel(part.label),
                            .body = column(std::move(rows)),
                            .actions = {textButton(tr("Cancel"), [leave] { leave(); })}});
    };
    co_return co_await ask<ReportRow>(question);
}
