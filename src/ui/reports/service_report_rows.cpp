#include "ui/reports/service_report_rows.h"
#include "data/job_names.h"
#include "data/store.h"
#include "models/format.h"
#include "models/health_score.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/share.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

static Task<> handOut(QString jobId, Task<> (*out)(FinishedDocument)) {
    QString problem;
    try {
        const Ref<Job> job = store->job(jobId);
        if (!job) co_return;
        FinishedDocument report = co_await jobPaper(*job, JobDoc::report);
        co_await out(std::move(report));
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (!problem.isEmpty()) snack(tr("Report failed: {error}", {{"error", problem}}));
}

static Element reportRow(const Job& job) {
    const QString customer = customerOf(job);
    const QStringList about{customer.isEmpty() ? tr("Customer") : customer, labelOf(job.status),
                            fmtMoney(job.totals(store->settings).gross)};
    const QString id = job.id;
    return panel(
               row({scoreRing(HealthScore::evaluate(job.checks).score, 38),
                    column({text(job.number + " · " + deviceName(*store, job)).weight(theme::semibold).cut(),
                            text(about.join(" · ")).font(12.5).color(theme::secondary).cut()})
                        .grow(),
                    row({iconButton("print", tr("Preview / print"),
                                    [id] { return handOut(id, previewDocument); }),
                         iconButton("share", tr("Share"), [id] { return handOut(id, shareDocument); })})
                        .gap(0)}))
        .padding(14, 10)
        .onTap([id] { openJob(id); })
        .key(id);
}

Element serviceReports(const Records<Job>& jobs) {
    constexpr size_t most = 50;
    if (jobs.empty())
        return panel(emptyState(
            "description", tr("No reports yet"),
            tr("A report becomes available as soon as a job has test results or parts and labour.")));
    Elements rows;
    for (size_t i = 0; i < std::min(most, jobs.size()); ++i) rows.push_back(reportRow(*jobs[i]));
    if (jobs.size() > most)
        rows.push_back(
            text(tr("Showing the latest 50. Open older ones from Jobs.")).font(12).color(theme::secondary));
    return column(std::move(rows)).gap(8);
}
