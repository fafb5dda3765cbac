#include "ui/job/repair_steps.h"
#include "ui/job/job_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/drag.h"
#include "ui/kit/drawing.h"
#include "ui/kit/messages.h"
#include "ui/kit/switches.h"

int stepsDone(const Job& job) { return int(std::ranges::count_if(job.steps, &RepairStep::done)); }
double shareDone(const Job& job) {
    return job.steps.isEmpty() ? 0 : double(stepsDone(job)) / double(job.steps.size());
}

// --- Changes ---

// Steps have no id: another computer may have moved this one.
static qsizetype placeOf(const QList<RepairStep>& steps, qsizetype place, const QString& label) {
    if (place < steps.size() && steps[place].label == label) return place;
    const auto found = std::ranges::find(steps, label, &RepairStep::label);
    return found == steps.end() ? -1 : found - steps.begin();
}

static void turnStep(const QString& jobId, qsizetype at, const RepairStep& step) {
    changeJob(jobId, [&](Job& job) {
        if (const qsizetype place = placeOf(job.steps, at, step.label); place >= 0)
            job.steps[place].done = !step.done;
    });
}

static void moveStep(const QString& jobId, int from, int to) {
    changeJob(jobId, [&](Job& job) {
        if (std::max(from, to) < job.steps.size()) job.steps.move(from, to);
    });
}

static void removeStep(const QString& jobId, qsizetype at, const QString& label) {
    qsizetype place = -1;
    RepairStep removed;
    changeJob(jobId, [&](Job& job) {
        place = placeOf(job.steps, at, label);
        if (place >= 0) removed = job.steps.takeAt(place);
    });
    if (place < 0) return;
    offer(tr("Removed {line}", {{"line", label}}), tr("Undo"), [=] {
        changeJob(jobId, [&](Job& job) { job.steps.insert(std::min(place, job.steps.size()), removed); });
    });
}

void addStep(const QString& jobId, const QString& label) {
    changeJob(jobId, [&](Job& job) { job.steps.append({.label = label}); });
}

static QString titleWith(const QString& title, const RepairTemplate& added) {
    const QString label = trLabel(added.name), nothingYet = "Diagnostics only";
    if (title.trimmed().isEmpty() || title == nothingYet || title == tr(nothingYet)) return label;
    return title.contains(added.name) || title.contains(label) ? title : title + " + " + label;
}

void useTemplate(const QString& jobId, const RepairTemplate& chosen) {
    changeJob(jobId, [&](Job& job) {
        QStringList known;
        for (const RepairStep& step : std::as_const(job.steps)) known << step.label;
        for (const QString& step : chosen.steps)
            if (!known.contains(step) && !known.contains(tr(step))) job.steps.append({.label = tr(step)});
        job.repairTitle = titleWith(job.repairTitle, chosen);
    });
}

// --- The list ---

namespace {

// Through the words of what is done.
struct Stroke {
    int length;
    bool operator==(const Stroke&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        painter.setPen(QPen(theme::color(theme::hint), 1));
        const double y = std::round(in.center().y()) + 0.5;
        painter.drawLine(QPointF(in.left(), y), QPointF(in.left() + std::min<double>(length, in.width()), y));
    }
};

Element words(const RepairStep& step) {
    if (!step.done) return text(step.label).grow();
    return stack({text(step.label).color(theme::at(0.6, theme::white)).cut(),
                  drawing(Stroke{widthOf(step.label, 14)})})
        .grow();
}

} // namespace

Element stepList(const Job& job) {
    const auto stepRow = [id = job.id, steps = job.steps](int place, Element handle) -> Element {
        const RepairStep step = steps[place];
        const auto box = press(row({checkMark(step.done), words(step)}).gap(10))
                             .looks({.radius = 8}, {.fill = 0x0AFFFFFF, .radius = 8})
                             .padding(4, 5)
                             .minHeight(32)
                             .label(step.label)
                             .role(Role::checkBox, step.done)
                             .onTap([=] { turnStep(id, place, step); });
        const auto remove = press(icon("close", 17, theme::at(0.4, theme::white)))
                                .looks({.radius = 16}, {.fill = 0x14FFFFFF, .radius = 16})
                                .padding(7)
                                .tip(tr("Remove step"))
                                .label(tr("Remove step") + ": " + step.label)
                                .onTap([=] { removeStep(id, place, step.label); })
                                .onDoubleTap([] {}); // the next step stands there by then
        return row({std::move(handle),
                    text(QString::number(place + 1))
                        .font(13)
                        .color(theme::secondary)
                        .align(Qt::AlignRight)
                        .width(theme::scaled(20)),
                    Press(box).grow(), remove})
            .gap(6);
    };
    const auto move = [id = job.id](int from, int to) { moveStep(id, from, to); };
    return padded({-6, 0, -7, 0}, reorderable("steps", int(job.steps.size()), stepRow, move));
}
