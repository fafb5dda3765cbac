#include "ui/job/diagnose_tab.h"
#include "l10n/in_sentence.h"
#include "models/health_score.h"
#include "probing/mac_probe.h"
#include "ui/job/check_groups.h"
#include "ui/job/device_facts.h"
#include "ui/job/edit_checks.h"
#include "ui/job/job_view.h"
#include "ui/job/live_scan.h"
#include "ui/job/screen_tests.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"

namespace {

enum class Shown { all, untested, problems };

class DiagnoseTab : public JobView {
public:
    explicit DiagnoseTab(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        const Ref<Job> now = job();
        if (!now) return {};
        const HealthReport health = HealthScore::evaluate(now->checks);
        const QList<CheckGroup> groups = groupsOf(now->checks);
        const Element tiles = groupTiles(groups, focus ? &*focus : nullptr,
                                         [this](const CheckGroup& group) { turnFocus(group); });
        const Element head =
            isWide()
                ? Element(
                      row({healthPanel(*now, health, groups).width(theme::scaled(340)),
                           column({deviceFacts(*now), panel(tiles).padding(22, 18).grow()}).gap(12).grow()})
                          .across(Across::stretch))
                : column({healthPanel(*now, health, groups), deviceFacts(*now), tiles}).gap(12);
        // The findings can be scrolled clear of a message that offers to undo something.
        const int edge = pagePadding(), end = 84;
        return scroll(column({head, checklistBar(health), checkCards(groups), findings()})
                          .gap(12)
                          .padding({edge, edge, edge, end}))
            .name("diagnose");
    }

    // --- How healthy the device is ---

    Panel healthPanel(const Job& now, const HealthReport& health, const QList<CheckGroup>& groups) {
        return panel(column({deviceLine(now), score(health), progress(health, groups), tests(now), fill(),
                             text(DiagnosticsEngine::available
                                      ? tr("The scan and the screen tests read the device running this app.")
                                      : tr("The screen tests try the device running this app."))
                                 .font(12)
                                 .color(theme::at(0.65, theme::white))})
                         .gap(14))
            .padding(22, 18);
    }
    static Element deviceLine(const Job& now) {
        const Ref<Device> device = store->device(now.deviceId);
        return row(
            {iconBadge(deviceIcon(device ? device->type : DeviceType::other), theme::lavender),
             column({heading(device ? device->title() : tr("Device")).weight(theme::semibold).lines(2),
                     caption(device ? labelOf(device->type) + " · " + now.number : now.number).lines(2)})
                 .grow()});
    }
    static Element score(const HealthReport& health) {
        const QRgb color = scoreColor(health.score);
        const int tested = health.passed + health.warned + health.failed;
        const Params counts{{"pass", health.passed}, {"warn", health.warned}, {"fail", health.failed}};
        Elements words{caption(tr("Health score")),
                       text(tr(health.grade())).font(20, theme::semibold, -0.3).lineHeight(1.3).color(color),
                       text(tr("{pass} pass · {warn} attention · {fail} fail", counts))
                           .font(12.5)
                           .color(theme::secondary)};
        if (health.provisional())
            words.push_back(text(tr("{tested} of {total} checks tested",
                                    {{"tested", tested}, {"total", tested + health.untested}}))
                                .font(12.5)
                                .color(theme::gold));
        return row({scoreRing(health.score, 84), column(std::move(words)).grow()}).gap(16);
    }
    Element progress(const HealthReport& health, const QList<CheckGroup>& groups) {
        int done = 0, total = 0;
        for (const CheckGroup& group : groups) done += group.done(), total += int(group.checks.size());
        const auto showRest = [this] {
            filter = Shown::untested;
            focus.reset();
            refresh();
        };
        return column(
            {row({text(tr("{done} of {total} checked", {{"done", done}, {"total", total}})).font(13).grow(),
                  when(health.untested > 0,
                       [&] {
                           return flush(textButton(tr("Show what's left"), showRest)).height(32).room(6);
                       })})
                 .minHeight(32),
             progressBar(total ? double(done) / total : 0, theme::good)});
    }
    Element tests(const Job& now) {
        const auto scanButton =
            outlinedButton(
                scanning ? tr("Scanning…") : tr("Scan this {platform} device", {{"platform", "macOS"}}),
                [this] { start(scan()); }, scanning ? QString() : "radar")
                .enabled(!scanning);
        Elements all{
            when(DiagnosticsEngine::available, scanButton),
            row({outlinedButton(tr("Screen test"), [id = id] { return testColors(id); })
                     .padding(12, 0)
                     .grow(),
                 outlinedButton(tr("Touch test"), [id = id] { return testTouch(id); }).padding(12, 0).grow()})
                .gap(8)};
        if (scanning) all.insert(all.begin() + 1, progressBar());
        if (!now.scanProfile.isEmpty() && store->device(now.deviceId))
            all.push_back(textButton(tr("Copy specs to device record"), [id = id] { return copySpecs(id); }));
        return column(std::move(all)).gap(8);
    }
    Task<> scan() {
        if (!co_await shown(askToScan(id)) || scanning) co_return;
        scanning = true;
        refresh();
        const QString howItWent = co_await shown(scanInto(id));
        scanning = false;
        refresh();
        snack(howItWent);
    }

    // --- The checklist ---

    Element checklistBar(const HealthReport& health) {
        const Choices<Shown> choices{
            {Shown::all, tr("All\4checks")},
            {Shown::untested, tr("To check ({n})", {{"n", health.untested}})},
            {Shown::problems, tr("Problems ({n})", {{"n", health.warned + health.failed}})}};
        int widest = 0;
        for (const auto& one : choices) widest = std::max(widest, widthOf(one.label, 13, theme::semibold));
        const auto choose = [this](Shown which) {
            filter = which;
            refresh();
        };
        Elements controls;
        if (focus)
            controls.push_back(removableChip(trLabel(focus->category), tr("Show all groups"), [this] {
                focus.reset();
                refresh();
            }));
        controls.push_back(
            column({segments(choices, filter, choose, SegmentStyle::texts)}).upTo(3 * (widest + 34)));
        controls.push_back(
            iconButton("more_horiz", tr("More"), [this] { showMore(); }).name("checklist-more"));
        return padded({isWide() ? 22 : 0, 12, 0, 0},
                      wrap({title(tr("Checklist")), wrap(std::move(controls)).gap(8, 8)})
                          .gap(16, 8)
                          .along(Along::between));
    }
    void showMore() {
        const Ref<Device> known = device();
        const QString reload =
            known ? tr("Reload {type} checklist", {{"type", inSentence(labelOf(known->type))}})
                  : tr("Reload checklist");
        const Params pass{{"status", labelOf(CheckStatus::pass)}};
        showMenu({{tr("Custom check"), [id = id] { return addCheck(id); }, "add_task"},
                  {tr("Mark untested as {status}", pass), [id = id] { passUntested(id); }, "done_all"},
                  {reload, [id = id] { return reloadChecklist(id); }, "refresh"}});
    }
    Element checkCards(const QList<CheckGroup>& groups) {
        QList<CheckGroup> wanted;
        for (CheckGroup group : groups) {
            if (focus && !focus->isSame(group)) continue;
            group.checks.removeIf([this](const CheckResult& check) { return !isShown(check.status); });
            if (!group.checks.isEmpty()) wanted << group;
        }
        if (!wanted.isEmpty()) return groupCards(id, wanted, isWide());
        return panel(text(filter == Shown::problems ? tr("No problems found so far.")
                                                    : tr("Everything here has been checked."))
                         .color(theme::secondary));
    }
    bool isShown(CheckStatus status) const {
        if (filter == Shown::all) return true;
        if (filter == Shown::untested) return status == CheckStatus::notTested;
        return status == CheckStatus::warn || status == CheckStatus::fail;
    }
    void turnFocus(const CheckGroup& group) {
        if (focus && focus->isSame(group))
            focus.reset();
        else
            focus = CheckGroup{group.automated, group.category, {}};
        refresh();
    }

    Element findings() {
        return panel(
                   column({title(tr("Findings")),
                           form.input({}, &Job::findings)
                               .hint(tr("Diagnosis summary for the customer: root cause, recommended repair, "
                                        "risks…"))
                               .lines(3, 5)
                               .name("findings")})
                       .gap(12))
            .padding(22, 18);
    }

    Shown filter = Shown::all;
    std::optional<CheckGroup> focus; // the one group that is shown
    bool scanning = false;
};

} // namespace

Element diagnoseTab(const QString& jobId) { return view<DiagnoseTab>(jobId); }
