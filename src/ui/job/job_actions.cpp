#include "ui/job/job_actions.h"
#include "data/edit.h"
#include "data/job_invoice.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

static MessageKind usualMessage(const Job& job) {
    switch (job.status) {
    case JobStatus::intake:
    case JobStatus::diagnosing: return MessageKind::received;
    case JobStatus::awaitingApproval: return MessageKind::quote;
    case JobStatus::ready: return MessageKind::ready;
    default: return job.isOverdue(store->settings) ? MessageKind::reminder : MessageKind::custom;
    }
}

Task<> messageCustomer(QString jobId) {
    if (const Ref<Job> job = store->job(jobId)) co_await writeMessage(jobId, usualMessage(*job));
}

Task<> sendQuote(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) co_return;
    if (job->lineItems.isEmpty()) {
        openJob(jobId, JobTab::repair);
        co_return snack(tr("Add parts and labour first."));
    }
    edit([&](AppStore& shop) { shop.markQuoteSent(job); });
    co_await tellCustomer(jobId, MessageKind::quote);
}

Task<> cancelJob(QString jobId) {
    const auto mayCancel = [jobId] {
        const Ref<Job> job = store->job(jobId);
        if (!job || !isOpen(job->status) || !mayChangeData()) return false;
        if (job->invoiceNumber)
            snack(tr("Invoice {number} is issued. Credit it on the Money tab before cancelling the job.",
                     {{"number", *job->invoiceNumber}}));
        return !job->invoiceNumber;
    };
    if (!mayCancel()) co_return;
    const bool cancelled = co_await confirm(
        {.title = tr("Cancel {number}?", {{"number", store->job(jobId)->number}}),
         .message =
             tr("The job is closed without a repair. The passcode is deleted. Payments stay on the job."),
         .confirmLabel = tr("Cancel job"),
         .cancelLabel = tr("Keep job"),
         .destructive = true});
    if (!cancelled || !mayCancel()) co_return;
    edit([&](AppStore& shop) { shop.setStatus(shop.job(jobId), JobStatus::cancelled); });
    if (amountToGiveBack(*store, *store->job(jobId)) > 0) openJob(jobId, JobTab::money);
}

void reopenJob(const QString& jobId) {
    edit([&](AppStore& shop) {
        const Ref<Job> job = shop.job(jobId);
        if (!job || job->status != JobStatus::cancelled) return;
        shop.setStatus(job, job->approved      ? JobStatus::repairing
                            : job->quoteSentAt ? JobStatus::awaitingApproval
                                               : JobStatus::diagnosing);
    });
}

QString whyItStays(const Job& job) {
    return job.wasInvoiced() ? tr("Invoiced jobs stay for the books") : tr("Paid jobs stay for the books");
}

Task<> deleteJob(QString jobId, Leave page) {
    const Ref<Job> job = store->job(jobId);
    if (!job || !mayChangeData() || !allowed(Permission::remove)) co_return;
    const bool wanted = co_await confirm(
        {.title = tr("Delete {number}?", {{"number", job->number}}),
         .message = tr("The job, its checks and notes will be removed. This cannot be undone."),
         .confirmLabel = tr("Delete"),
         .destructive = true});
    if (!wanted || !store->job(jobId) || !allowed(Permission::remove)) co_return;
    if (store->job(jobId)->keepForBooks()) co_return snack(whyItStays(*store->job(jobId)));
    page(); // so that it never says that the job was deleted
    edit([&](AppStore& shop) { shop.deleteJob(shop.job(jobId)); }, {.needs = Permission::remove});
}
