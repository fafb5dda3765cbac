#include "ui/job/repair_tab.h"
#include "data/board.h"
#include "l10n/in_sentence.h"
#include "models/format.h"
#include "ui/job/job_view.h"
#include "ui/job/lines_card.h"
#include "ui/job/repair_steps.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"
#include "ui/shop/manuals_panel.h"

namespace {

class RepairTab : public JobView {
public:
    explicit RepairTab(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        const Ref<Job> now = job();
        if (!now) return {};
        const Element manuals =
            when(device(), [&] { return manualsPanel({.deviceId = now->deviceId, .jobId = id}); });
        Elements beside{linesCard(id)};
        if (manuals) beside.push_back(manuals);
        const Element work =
            isWide()
                ? row({column({plan(*now)}).grow(6), column(beside).gap(12).grow(5)}).across(Across::start)
                : column({plan(*now), column(beside).gap(12)}).gap(12);
        return scroll(column({summary(*now), benchCard(*now), work}).gap(12).padding(pagePadding()))
            .name("repair");
    }

    // --- At one look ---

    static Element summary(const Job& now) {
        const QString repair = now.repairTitle.trimmed().isEmpty() ? tr("Not chosen yet") : now.repairTitle;
        const Params steps{{"done", stepsDone(now)}, {"total", int(now.steps.size())}};
        return grid(
            220,
            {tile("build", theme::lavender, tr("Repair"), repair),
             tile("checklist", theme::mint, tr("Steps"), tr("{done} of {total} done", steps), shareDone(now)),
             tile("receipt_long", theme::notice, tr("Parts and labour"),
                  fmtMoney(now.totals(store->settings).gross)),
             tile("verified_user", 0xFF8D969E, tr("Warranty"), trn(now.warrantyDays, "1 day", "{n} days"))});
    }
    static Element tile(const QString& mark, QRgb color, const QString& label, const QString& value,
                        std::optional<double> share = {}) {
        Elements words{text(label).font(12).lineHeight(1.25).color(theme::secondary).cut(),
                       text(value).font(14.5, theme::semibold).lineHeight(1.3).lines(2)};
        if (share) words.push_back(padded({0, 3, 0, 0}, progressBar(share, theme::mint).height(3)));
        return panel(row({iconBadge(mark, color), column(std::move(words)).grow()}))
            .padding(16, 10)
            .minHeight(64);
    }

    // --- Bench ---

    Element benchCard(const Job& now) const {
        const Ref<Device> known = device();
        if (!known) return {};
        Ref<ManualEntry> board, schematic;
        for (const Ref<ManualEntry>& manual : store->manualsFor(*known)) {
            if (!manual->file) continue;
            if (!board && isBoardFileName(*manual->file)) board = manual;
            if (manual->file->endsWith(".pdf", Qt::CaseInsensitive) &&
                (!schematic || (isDrawing(*manual) && !isDrawing(*schematic))))
                schematic = manual;
        }
        QStringList about{board ? board->title : tr("No board file yet")};
        if (schematic) about << tr("schematic ready");
        about << trn(double(now.readings.size()), "1 reading", "{n} readings");

        const BenchFor bench{.deviceId = known->id, .jobId = id};
        const auto open = [bench](const Ref<ManualEntry>& manual) {
            return [bench, manual = manual->id] { return openManual(manual, bench); };
        };
        Elements buttons;
        if (schematic) buttons.push_back(outlinedButton(tr("Schematic"), open(schematic)));
        if (board) {
            buttons.push_back(softButton(tr("Open bench"), open(board)));
        } else {
            buttons.push_back(outlinedButton(tr("Open bench"), [id = id] { return openBench(id); }));
            buttons.push_back(softButton(tr("Open a board file"), [bench] { return openBoardFile(bench); }));
        }
        const Element words =
            row({centered(icon("developer_board", 22, theme::secondary)).width(40),
                 column({heading(tr("Bench")).weight(theme::semibold), caption(about.join(" · ")).lines(2)})
                     .grow()});
        return panel(byWidth([=](int width) -> Element {
                   if (width < theme::scaled(620)) return column({words, wrap(buttons)}).gap(10);
                   return row({column({words}).grow(), row(buttons)});
               }))
            .padding({16, 8, 8, 8});
    }
    static bool isDrawing(const ManualEntry& manual) {
        return manual.title.contains("schem", Qt::CaseInsensitive) ||
               manual.title.contains("diagram", Qt::CaseInsensitive);
    }

    // --- What is to be done ---

    Element plan(const Job& now) {
        const auto add = [this] {
            const QString label = newStep.trimmed();
            if (label.isEmpty()) return;
            addStep(id, label);
            newStep.clear();
        };
        const QString count = QString("%1/%2").arg(stepsDone(now)).arg(now.steps.size());
        return panel(
                   column(
                       {title(tr("Repair plan")),
                        form.input(tr("Repair title (shown on report)"), &Job::repairTitle), templates(),
                        row({text(tr("Steps") + "  " + count).weight(theme::semibold),
                             column({progressBar(shareDone(now), theme::mint)}).grow()}),
                        now.steps.isEmpty()
                            ? Element(caption(tr("No steps yet. Pick a template or add your own.")))
                            : stepList(now),
                        row({field({}, newStep).hint(tr("Add a step")).name("new-step").onSubmit(add).grow(),
                             press(centered(icon("add")))
                                 .looks({.border = theme::line, .radius = 22},
                                        {.fill = theme::raised, .border = theme::line, .radius = 22})
                                 .size(44, 44)
                                 .tip(tr("Add a step"))
                                 .onTap(add)})})
                       .gap(12))
            .padding(22, 18);
    }
    Element templates() {
        const Ref<Device> known = device();
        const DeviceType type = known ? known->type : DeviceType::other;
        Choices<QString> choices;
        const RepairTemplate* wanted = nullptr;
        for (const RepairTemplate& one : repairTemplates()) {
            if (!one.appliesTo(type)) continue;
            choices.push_back({one.name, trLabel(one.name)});
            if (one.name == chosen) wanted = &one;
        }
        const auto choose = [this](const QString& name) {
            chosen = name;
            refresh();
        };
        const auto use = [this, wanted] {
            if (wanted) useTemplate(id, *wanted);
        };
        return row(
            {picker(tr("Template for {type}", {{"type", inSentence(labelOf(type))}}), chosen, choices, choose)
                 .grow(),
             outlinedButton(tr("Add steps"), use).enabled(wanted)});
    }

    QString chosen; // the template's name
    FieldText newStep;
};

} // namespace

Element repairTab(const QString& jobId) { return view<RepairTab>(jobId); }
