#include "data/job_lists.h"
#include "data/store.h"
#include "util/money.h"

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

QString labelOf(const JobsInWork& which) {
    if (which.stage) return tr("Stage: {stage}", {{"stage", labelOf(*which.stage)}});
    if (which.late) return which.mine ? tr("My late") : tr("Late");
    return which.mine ? tr("My jobs") : tr("Jobs on the go");
}

bool passes(const JobsInWork& which, const Job& job) {
    if (which.mine && job.technician != store->actor()) return false;
    if (which.late && !isLate(job)) return false;
    if (!which.stage) return job.status < JobStatus::ready;
    return job.status == which.stage ||
           (which.stage == JobStatus::repairing && job.status == JobStatus::testing);
}
