#include "ui/jobs/job_filters.h"
#include "data/store.h"
#include "util/money.h"

Request<QString> jobFilterRequest;
Request<QString> jobToSelect;

QString labelOf(JobFilter filter) {
    switch (filter) {
    case JobFilter::active: return tr("Open\4jobs");
    case JobFilter::attention: return tr("Needs you now");
    case JobFilter::approval: return tr("Waiting for customer");
    case JobFilter::ready: return tr("Ready to collect");
    case JobFilter::unpaid: return tr("Unpaid");
    case JobFilter::closed: return tr("Closed");
    case JobFilter::all: return tr("All");
    }
    return {};
}

static bool isLate(const Job& job) { return job.status < JobStatus::ready && job.isLate(); }

bool needsAttention(const Job& job) {
    constexpr int daysUncollected = 30;
    return isLate(job) || job.daysWaiting() >= daysUncollected ||
           (job.status == JobStatus::awaitingApproval && job.quoteExpired(store->settings)) ||
           (job.status != JobStatus::cancelled && job.isOverdue(store->settings));
}

bool passes(JobFilter filter, const Job& job) {
    switch (filter) {
    case JobFilter::active: return isOpen(job.status);
    case JobFilter::attention: return needsAttention(job);
    case JobFilter::approval: return job.status == JobStatus::awaitingApproval;
    case JobFilter::ready: return job.status == JobStatus::ready;
    case JobFilter::unpaid:
        return job.status != JobStatus::cancelled && job.invoiceNumber &&
               job.balance(store->settings) > moneyTolerance;
    case JobFilter::closed: return !isOpen(job.status);
    case JobFilter::all: return true;
    }
    return false;
}

static std::optional<SpecialFilter> stageFilter(const QString& name) {
    const auto stage = enumNamed<JobStatus>(name.toStdString());
    if (!stage) return {};
    const auto isThere = [stage = *stage](const Job& job) {
        return job.status == stage || (stage == JobStatus::repairing && job.status == JobStatus::testing);
    };
    return SpecialFilter{tr("Stage: {stage}", {{"stage", labelOf(*stage)}}), isThere};
}

std::optional<SpecialFilter> specialFilter(const QString& name) {
    const auto onTheGo = [](const Job& job) { return job.status < JobStatus::ready; };
    const auto mine = [me = store->actor()](const Job& job) { return job.technician == me; };
    if (name == "onthego") return SpecialFilter{tr("Jobs on the go"), onTheGo};
    if (name == "mine")
        return SpecialFilter{tr("My jobs"), [=](const Job& job) { return onTheGo(job) && mine(job); }};
    if (name == "late") return SpecialFilter{tr("Late"), isLate};
    if (name == "late:mine")
        return SpecialFilter{tr("My late"), [=](const Job& job) { return isLate(job) && mine(job); }};
    return name.startsWith("stage:") ? stageFilter(name.mid(6)) : std::nullopt;
}
