#include "data/checklists.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

// A job's way from check-in to collection. Its lines and their stock are in job_lines.cpp.

Ref<Job> AppStore::createJob(const QString& customerId, const QString& deviceId, const QString& problem,
                             std::optional<QString> technician) {
    const auto made = std::make_shared<Job>();
    made->technician = technician ? *technician : defaultTechnicianNow();
    made->number = issueNumber(NumberKind::job);
    made->customerId = customerId;
    made->deviceId = deviceId;
    made->problem = problem;
    made->checks = checklistFor(typeOfDevice(deviceId));
    made->warrantyDays = settings.defaultWarrantyDays;
    made->taxRate = settings.taxRate;
    made->pricesIncludeTax = settings.pricesIncludeTax;
    systemNote(*made, tr("Job created"));
    if (const Ref<Job> earlier = warrantyJobFor(deviceId)) {
        made->warrantyOfJobId = earlier->id;
        systemNote(*made, tr("Possible warranty return: {job} was collected {date}, warranty until {until}",
                             {{"job", earlier->number},
                              {"date", fmtDate(*earlier->completedAt)},
                              {"until", fmtDate(*warrantyEnd(earlier))}}));
    }
    jobs.push_back(made);
    log(tr("Job {number} created", {{"number", made->number}}));
    changed();
    return made;
}

static bool eraseUnlockSecret(Job& job) {
    if (!job.hasUnlockSecret()) return false;
    job.unlockCode.clear();
    job.unlockPattern.clear();
    return true;
}

void AppStore::setStatus(Ref<Job> job, JobStatus status) {
    job = live(job);
    if (job->status == status) return;
    if (status == JobStatus::cancelled)
        returnStock(*job);
    else if (job->status == JobStatus::cancelled)
        takeStock(*job);

    job->status = status;
    const Params to{{"job", job->number}, {"status", labelOf(status)}};
    log(tr("{job}: status changed to {status}", to));
    if (status == JobStatus::collected) job->completedAt = Time::now();
    if (status == JobStatus::ready) job->readyAt = Time::now();
    if (status == JobStatus::repairing) job->approved = true; // moving on counts as the customer's yes
    if (!isOpen(status) && eraseUnlockSecret(*job)) systemNote(*job, tr("Unlock code deleted"));
    systemNote(*job, tr("Status changed to {status}", to));
    touch(job);
}

void AppStore::forgetUnlock(Ref<Job> job) {
    job = live(job);
    if (!eraseUnlockSecret(*job)) return;
    systemNote(*job, tr("Unlock code deleted"));
    touch(job);
}

void AppStore::markQuoteSent(Ref<Job> job) {
    job = live(job);
    job->quoteSentAt = Time::now();
    if (job->status < JobStatus::awaitingApproval) job->status = JobStatus::awaitingApproval;
    systemNote(*job, tr("Quote sent: {amount}", {{"amount", fmtMoney(job->totals(settings).gross)}}));
    touch(job);
}

void AppStore::approveQuote(Ref<Job> job) {
    job = live(job);
    job->approved = true;
    systemNote(*job, tr("Customer said yes to the quote"));
    if (stepOf(job->status) < stepOf(JobStatus::repairing))
        setStatus(job, JobStatus::repairing);
    else
        touch(job);
}

void AppStore::declineQuote(Ref<Job> job, bool chargeDiagnosis) {
    job = live(job);
    if (job->linesFrozen() || job->status == JobStatus::collected) return;
    job->approved = false;
    moveStockOfLines(*job, +1);
    job->declinedLines += std::exchange(job->lineItems, {});
    if (chargeDiagnosis && settings.diagnosisFee > 0)
        job->lineItems.append(feeLine(job, tr("Diagnosis fee"), settings.diagnosisFee));
    systemNote(*job, tr("Customer said no to the quote"));
    if (job->status == JobStatus::ready)
        touch(job);
    else
        setStatus(job, JobStatus::ready);
}

// What would stay open goes through the main computer, so that two counters never take the same money.
void AppStore::checkHandOver(const Job& job, const std::optional<Payment>& payment) const {
    const double paidNow = payment ? payment->settles() : 0;
    if (job.balance(settings) - paidNow > moneyTolerance) requireMain();
}

void AppStore::handOver(Ref<Job> job, std::optional<Payment> payment) {
    job = live(job);
    checkHandOver(*job, payment);
    const OneOperation whole(*this);
    const bool aboutMoney = payment || !job->payments.isEmpty() || job->balance(settings) > moneyTolerance;
    if (aboutMoney && !job->lineItems.isEmpty() && !job->invoiceNumber) issueInvoice(job);
    if (payment) addPayment(job, *payment);
    if (const double open = job->balance(settings); open > moneyTolerance)
        addNote(job, tr("Handed over with {amount} still to pay", {{"amount", fmtMoney(open)}}), true);
    setStatus(job, JobStatus::collected);
}

void AppStore::shipBack(Ref<Job> job, std::optional<Payment> payment, const QString& tracking) {
    job = live(job);
    checkHandOver(*job, payment); // a refusal leaves the job as it was
    const OneOperation whole(*this);
    job->returnTracking = tracking.trimmed();
    job->shippedAt = Time::now();
    systemNote(*job, job->returnTracking.isEmpty()
                         ? tr("Sent back by post")
                         : tr("Sent back by post: {tracking}", {{"tracking", job->returnTracking}}));
    handOver(job, payment);
}

void AppStore::markByPost(Ref<Job> job, const QString& returnAddress, const QString& inboundTracking) {
    job = live(job);
    job->byPost = true;
    job->returnAddress = returnAddress.trimmed();
    job->inboundTracking = inboundTracking.trimmed();
    const QString shipping = tr("Return shipping");
    const bool charged = std::ranges::any_of(
        std::as_const(job->lineItems), [&](const LineItem& line) { return line.description == shipping; });
    if (settings.returnShippingFee > 0 && !charged && !job->linesFrozen())
        job->lineItems.append(feeLine(job, shipping, settings.returnShippingFee));
    touch(job);
}

void AppStore::setPickup(Ref<Job> job, Time at) {
    live(job)->pickupAt = at;
    changed();
}

void AppStore::takeJob(Ref<Job> job) {
    job = live(job);
    job->technician = actor();
    log(tr("{job}: taken by {name}", {{"job", job->number}, {"name", job->technician}}));
    changed();
}

void AppStore::addNote(Ref<Job> job, const QString& text, bool internal) {
    job = live(job);
    job->notes.append({.author = authorFor(*job), .text = text, .internal = internal});
    touch(job);
}

bool AppStore::deleteJob(Ref<Job> job) {
    job = stored(jobs, job);
    if (!job || job->keepForBooks()) return false;
    log(tr("Job {number} deleted", {{"number", job->number}}));
    removeJobs([&](const Job& other) { return &other == job.get(); });
    changed();
    return true;
}

void AppStore::removeJobs(const std::function<bool(const Job&)>& which) {
    const auto leaving =
        std::stable_partition(jobs.begin(), jobs.end(), [&](const auto& job) { return !which(*job); });
    for (auto at = leaving; at != jobs.end(); ++at) {
        const Ref<Job>& job = *at;
        // What is ready has its parts built in.
        if (job->status < JobStatus::ready && !job->stockReturned) moveStockOfLines(*job, +1);
        deleteMedia(job->mediaFiles());
    }
    jobs.erase(leaving, jobs.end());
}

JobCounts AppStore::jobCounts() const {
    JobCounts counts;
    for (const Ref<Job>& job : jobs) {
        if (!isOpen(job->status)) continue;
        ++counts.open;
        if (job->status == JobStatus::ready) ++counts.ready;
        if (job->status == JobStatus::awaitingApproval) ++counts.waiting;
        if (job->status < JobStatus::ready && job->isLate()) ++counts.late;
    }
    return counts;
}
