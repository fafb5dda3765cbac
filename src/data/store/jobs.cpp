#include "data/checklists.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

// A job's way from check-in to collection. Its lines and their stock are in job_lines.cpp.

Ref<Job> AppStore::createJob(const QString& customerId, const QString& deviceId, const QString& problem,
                             std::optional<QString> technician) {
    const Edit edit(*this);
    Job made;
    made.technician = technician ? *technician : defaultTechnicianNow();
    made.number = issueNumber(NumberKind::job);
    made.customerId = customerId;
    made.deviceId = deviceId;
    made.problem = problem;
    made.checks = checklistFor(typeOfDevice(deviceId));
    made.warrantyDays = settings.defaultWarrantyDays;
    made.taxRate = settings.taxRate;
    made.pricesIncludeTax = settings.pricesIncludeTax;
    systemNote(made, tr("Job created"));
    if (const Ref<Job> earlier = warrantyJobFor(deviceId)) {
        made.warrantyOfJobId = earlier->id;
        systemNote(made, tr("Possible warranty return: {job} was collected {date}, warranty until {until}",
                            {{"job", earlier->number},
                             {"date", fmtDate(*earlier->completedAt)},
                             {"until", fmtDate(*warrantyEnd(earlier))}}));
    }
    log(tr("Job {number} created", {{"number", made.number}}));
    return add(std::move(made));
}

void AppStore::setStatus(Ref<Job> job, JobStatus status) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->status == status) return;
    Job& own = change(job);
    if (status == JobStatus::cancelled)
        returnStock(own);
    else if (own.status == JobStatus::cancelled)
        takeStock(own);

    own.status = status;
    const Params to{{"job", own.number}, {"status", labelOf(status)}};
    log(tr("{job}: status changed to {status}", to));
    if (status == JobStatus::collected) own.completedAt = Time::now();
    if (status == JobStatus::ready) own.readyAt = Time::now();
    if (status == JobStatus::repairing) own.approved = true; // moving on counts as the customer's yes
    if (!isOpen(status)) forgetUnlock(job);
    systemNote(own, tr("Status changed to {status}", to));
    touch(own);
}

void AppStore::forgetUnlock(Ref<Job> job) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (!job->hasUnlockSecret()) return;
    Job& own = change(job);
    own.unlockCode.clear();
    own.unlockPattern.clear();
    systemNote(own, tr("Unlock code deleted"));
    touch(own);
}

void AppStore::markQuoteSent(Ref<Job> job) {
    const Edit edit(*this);
    Job& own = change(job);
    own.quoteSentAt = Time::now();
    if (own.status < JobStatus::awaitingApproval) own.status = JobStatus::awaitingApproval;
    systemNote(own, tr("Quote sent: {amount}", {{"amount", fmtMoney(own.totals(settings).gross)}}));
    touch(own);
}

void AppStore::approveQuote(Ref<Job> job) {
    const Edit edit(*this);
    Job& own = change(job);
    own.approved = true;
    systemNote(own, tr("Customer said yes to the quote"));
    if (stepOf(own.status) < stepOf(JobStatus::repairing))
        setStatus(job, JobStatus::repairing);
    else
        touch(own);
}

void AppStore::declineQuote(Ref<Job> job, bool chargeDiagnosis) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->linesFrozen() || job->status == JobStatus::collected) return;
    Job& own = change(job);
    own.approved = false;
    moveStockOfLines(own, +1);
    own.declinedLines += std::exchange(own.lineItems, {});
    if (chargeDiagnosis && settings.diagnosisFee > 0)
        own.lineItems.append(feeLine(job, tr("Diagnosis fee"), settings.diagnosisFee));
    systemNote(own, tr("Customer said no to the quote"));
    if (own.status == JobStatus::ready)
        touch(own);
    else
        setStatus(job, JobStatus::ready);
}

// What would stay open goes through the main computer, so that two counters never take the same money.
void AppStore::checkHandOver(const Job& job, const std::optional<Payment>& payment) const {
    const double paidNow = payment ? payment->settles() : 0;
    if (job.balance(settings) - paidNow > moneyTolerance) requireMain();
}

void AppStore::handOver(Ref<Job> job, std::optional<Payment> payment) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    checkHandOver(*job, payment);
    Job& own = change(job);
    const bool aboutMoney = payment || !own.payments.isEmpty() || own.balance(settings) > moneyTolerance;
    if (aboutMoney && !own.lineItems.isEmpty() && !own.invoiceNumber) issueInvoice(job);
    if (payment) addPayment(job, *payment);
    if (const double open = own.balance(settings); open > moneyTolerance)
        addNote(job, tr("Handed over with {amount} still to pay", {{"amount", fmtMoney(open)}}), true);
    setStatus(job, JobStatus::collected);
}

void AppStore::shipBack(Ref<Job> job, std::optional<Payment> payment, const QString& tracking) {
    const Edit edit(*this);
    Job& own = change(job);
    own.returnTracking = tracking.trimmed();
    own.shippedAt = Time::now();
    systemNote(own, own.returnTracking.isEmpty()
                        ? tr("Sent back by post")
                        : tr("Sent back by post: {tracking}", {{"tracking", own.returnTracking}}));
    handOver(job, payment);
}

void AppStore::markByPost(Ref<Job> job, const QString& returnAddress, const QString& inboundTracking) {
    const Edit edit(*this);
    Job& own = change(job);
    own.byPost = true;
    own.returnAddress = returnAddress.trimmed();
    own.inboundTracking = inboundTracking.trimmed();
    const QString shipping = tr("Return shipping");
    const bool charged = std::ranges::any_of(
        std::as_const(own.lineItems), [&](const LineItem& line) { return line.description == shipping; });
    if (settings.returnShippingFee > 0 && !charged && !own.linesFrozen())
        own.lineItems.append(feeLine(job, shipping, settings.returnShippingFee));
    touch(own);
}

void AppStore::setPickup(Ref<Job> job, Time at) {
    const Edit edit(*this);
    change(job).pickupAt = at;
}

void AppStore::takeJob(Ref<Job> job) {
    const Edit edit(*this);
    Job& own = change(job);
    own.technician = actor();
    log(tr("{job}: taken by {name}", {{"job", own.number}, {"name", own.technician}}));
}

void AppStore::addNote(Ref<Job> job, const QString& text, bool internal) {
    const Edit edit(*this);
    Job& own = change(job);
    own.notes.append({.author = authorFor(own), .text = text, .internal = internal});
    touch(own);
}

bool AppStore::deleteJob(Ref<Job> job) {
    const Edit edit(*this);
    job = stored(job);
    if (!job || job->keepForBooks()) return false;
    log(tr("Job {number} deleted", {{"number", job->number}}));
    removeJobs([&](const Job& other) { return &other == job.get(); });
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
        if (job->isLateAtWork()) ++counts.late;
    }
    return counts;
}
