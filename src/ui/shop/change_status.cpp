#include "ui/shop/change_status.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/flow.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

static Task<bool> movesBack(QString number, JobStatus to) {
    co_return co_await confirm(
        {.title = tr("Move {number} back to {status}?", {{"number", number}, {"status", labelOf(to)}}),
         .message = tr("The job goes back a step. Nothing else changes."),
         .confirmLabel = tr("Move back")});
}

static Task<bool> customerAgreed(double amount) {
    co_return co_await confirm(
        {.title = tr("Has the customer said yes to {amount}?", {{"amount", fmtMoney(amount)}}),
         .message = tr("The repair starts only when the customer agrees to the quote."),
         .confirmLabel = tr("Yes, start the repair"),
         .cancelLabel = tr("Not yet")});
}

Task<> changeStatus(QString jobId, JobStatus to) {
    const auto job = [jobId] { return store->job(jobId); }; // it may be replaced, or go, at every wait
    constexpr int repair = stepOf(JobStatus::repairing);
    if (!job() || job()->status == to || !mayChangeData()) co_return;
    // What is answered holds for the job as it stood: it may have been collected elsewhere meanwhile.
    const auto standsStill = [job, from = job()->status] { return job() && job()->status == from; };

    if (stepOf(to) < stepOf(job()->status)) {
        const bool back = co_await movesBack(job()->number, to);
        if (!back || !standsStill()) co_return;
    }
    if (stepOf(to) >= repair && !job()->approved && !job()->lineItems.isEmpty()) {
        const bool agreed = co_await customerAgreed(job()->totals(store->settings).gross);
        if (!agreed || !standsStill()) co_return;
        const bool stoodBefore = stepOf(job()->status) < repair;
        edit([&](AppStore& shop) { shop.approveQuote(job()); });
        if (stoodBefore && stepOf(to) == repair) co_return; // the yes has moved it there
    }
    edit([&](AppStore& shop) { shop.setStatus(job(), to); });
    if (to == JobStatus::ready) startFlow(tellCustomer(jobId, MessageKind::ready));
}
