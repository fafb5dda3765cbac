#include "ui/job/overview_tab.h"
#include "data/job_warnings.h"
#include "models/format.h"
#include "models/health_score.h"
#include "ui/job/job_view.h"
#include "ui/job/notes_panel.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"
#include "ui/shop/change_status.h"
#include "ui/shop/open.h"
#include "ui/shop/promised_date.h"
#include "ui/shop/tiles.h"

namespace {

// --- What the shop should know first ---

struct WarningLook {
    const char* icon;
    QRgb color;
    QString button;
    Action act;
};

WarningLook lookOf(const JobWarning& warning, const QString& jobId) {
    const auto to = [jobId](JobTab tab) { return [jobId, tab] { openJob(jobId, tab); }; };
    switch (warning.kind) {
    case WarningKind::warrantyReturn: {
        const Ref<Job> earlier = store->job(warning.earlierJobId);
        return {"history", theme::amber, tr("Open {job}", {{"job", earlier ? earlier->number : QString()}}),
                [id = warning.earlierJobId] { openJob(id); }};
    }
    case WarningKind::deposit: return {"savings", theme::amber, tr("Record deposit"), to(JobTab::money)};
    case WarningKind::belowCost: return {"warning", theme::error, tr("Check prices"), to(JobTab::repair)};
    case WarningKind::lowMargin: return {"warning", theme::amber, tr("Check prices"), to(JobTab::repair)};
    }
    return {};
}

Element warnings(const Job& job) {
    Elements rows;
    for (const JobWarning& warning : jobWarnings(job, *store)) {
        if (warning.tellsMargin() && !store->can(Permission::reports)) continue;
        const WarningLook look = lookOf(warning, job.id);
        rows.push_back(
            row({icon(look.icon, 20, look.color), text(warning.text).grow(),
                 flush(buttonLook(ButtonStyle::plain, look.button, {})).height(34).room(5).onTap(look.act)})
                .minHeight(34));
    }
    return when(!rows.empty(), [&] { return panel(column(std::move(rows))).padding(22, 7); });
}

// --- How far it has come ---

Element steps(const Job& job) {
    const int reached = stepOf(job.status);
    const QString status = labelOf(job.status);
    const QString words = isOpen(job.status)
                              ? tr("Step {n} of 5 · {status}", {{"n", reached + 1}, {"status", status}})
                              : status;
    const auto bar = [&](int place) {
        const bool lit = job.status != JobStatus::cancelled && place <= reached;
        const QRgb color = !lit               ? theme::line
                           : place == reached ? stageColor(JobStatus::repairing)
                                              : theme::good;
        return box({}).look({.fill = color, .radius = 3}).height(6);
    };
    const auto name = [&](int place) {
        const bool now = place == reached;
        return text(labelOf(repairStages[place]))
            .font(12.5, now ? theme::semibold : theme::regular)
            .color(now ? theme::white : theme::secondary)
            .lines(2);
    };
    Elements bars, named;
    for (int place = 0; place < int(std::size(repairStages)); ++place) {
        bars.push_back(bar(place).grow());
        named.push_back(column({bar(place), name(place)}).gap(8).grow());
    }
    const auto stagesFor = [bars, named](int width) {
        return row(width < 560 ? bars : named).gap(6).across(Across::start);
    };
    return panel(column({title(words), byWidth(stagesFor)}).gap(10)).padding(22, 14);
}

// --- The device's health, whose it is ---

Element forward() { return icon("chevron_right", 20, theme::at(0.4, theme::white)); }

Element health(const Job& job) {
    const HealthReport report = HealthScore::evaluate(job.checks);
    const QString counts = QStringList{tr("{count} pass", {{"count", report.passed}}),
                                       tr("{count} attention", {{"count", report.warned}}),
                                       tr("{count} fail", {{"count", report.failed}}),
                                       tr("{count} not tested", {{"count", report.untested}})}
                               .join(" · ");
    Elements words{text(trLabel(report.grade()))
                       .font(16, theme::semibold, -0.2)
                       .lineHeight(1.3)
                       .color(scoreColor(report.score)),
                   caption(counts)};
    if (report.criticalFail)
        words.push_back(text(tr("Critical check failed · score capped")).font(13).color(theme::error));
    return panel(
               row({scoreRing(report.score, 70), column(std::move(words)).gap(2).grow(), forward()}).gap(18))
        .padding(22, 14)
        .onTap([id = job.id] { openJob(id, JobTab::diagnose); });
}

Press recordRow(const QString& icon, QRgb color, const QString& title, const QString& detail, Action open) {
    return press(row({iconBadge(icon, color),
                      column({text(title).weight(theme::semibold).cut(), caption(detail).cut()}).grow(),
                      forward()}))
        .looks({.radius = 12}, {.fill = 0x0AFFFFFF, .radius = 12})
        .padding(0, 7)
        .reach(8)
        .enabled(bool(open))
        .onTap(std::move(open));
}

Element customerAndDevice(const Job& job) {
    const Ref<Customer> customer = store->customer(job.customerId);
    const Ref<Device> device = store->device(job.deviceId);
    const DeviceLook look = deviceOf(job);
    QStringList aboutDevice;
    if (device) aboutDevice << labelOf(device->type);
    if (device && !device->serial.isEmpty()) aboutDevice << tr("S/N {serial}", {{"serial", device->serial}});
    return panel(
               column(
                   {padded({0, 0, 0, 6}, title(tr("Customer and device"))),
                    recordRow(customerIcon(customer ? customer->kind : CustomerKind::private_), 0xFFC7CBD1,
                              customer ? customer->name : tr("Unknown customer"),
                              customer ? contactLine(*customer) : QString(),
                              customer ? action([id = customer->id] { return openCustomer(id); }) : Action()),
                    recordRow(look.icon, theme::lavender, look.title, aboutDevice.join(" · "),
                              device ? action([id = device->id] { return openDevice(id); }) : Action())}))
        .padding({22, 16, 22, 10});
}

// --- The tab ---

class OverviewTab : public JobView {
public:
    explicit OverviewTab(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        const Ref<Job> now = job();
        if (!now) return {};
        const Element left = column({health(*now), filling(customerAndDevice(*now))}).gap(12).grow();
        const Element middle =
            isWide()
                ? Element(row({Line(column({left})).grow(), Line(column({filling(details(*now))})).grow()})
                              .across(Across::stretch))
                : column({column({left}), column({filling(details(*now))})}).gap(12);
        return scroll(column({warnings(*now), steps(*now), middle, notesPanel(id)})
                          .gap(12)
                          .padding(pagePadding()))
            .name("overview");
    }

    Element details(const Job& now) {
        Choices<QString> technicians;
        QStringList names = store->settings.technicians;
        if (!now.technician.isEmpty() && !names.contains(now.technician)) names << now.technician;
        for (const QString& name : names) technicians.push_back({name, name});
        return panel(column({title(tr("Job details")),
                             form.input(tr("Reported problem"), &Job::problem).lines(1, 3).name("problem"),
                             form.picker(tr("Technician"), &Job::technician, technicians), dates(now)})
                         .gap(14))
            .padding({22, 16, 22, 14});
    }
    Element dates(const Job& now) {
        return column({promised(now), date(tr("Received"), now.createdAt),
                       date(tr("Last update"), now.updatedAt),
                       when(now.completedAt, [&] { return date(tr("Collected"), *now.completedAt); })});
    }
    static Element date(const QString& label, Time at) { return fact(label, text(fmtDateTime(at)).font(13)); }
    static Element fact(const QString& label, Text value) {
        return row({text(label).font(13).color(theme::secondary).width(110), value.grow()})
            .gap(12)
            .minHeight(26);
    }
    Element promised(const Job& now) {
        const auto day = text(now.promisedAt ? fmtDate(*now.promisedAt) : tr("No date"))
                             .font(13)
                             .color(now.isLate() ? theme::error : theme::white);
        const auto clear = when(now.promisedAt, [&] {
            return press(icon("close", 17, theme::at(0.6, theme::white)))
                .looks({.radius = 13}, {.fill = 0x14FFFFFF, .radius = 13})
                .padding(4)
                .room(9)
                .tip(tr("Clear"))
                .onTap([id = id] { changeJob(id, [](Job& job) { job.promisedAt.reset(); }); });
        });
        return row({Line(row({fact(tr("Promised"), day)})).grow(),
                    flush(textButton(tr("Set date"), [id = id] { return pickPromisedDate(id); }))
                        .height(26)
                        .room(9),
                    clear})
            .gap(10);
    }
};

} // namespace

Element overviewTab(const QString& jobId) { return view<OverviewTab>(jobId); }
