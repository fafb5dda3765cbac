#include "ui/shop/quote_answer.h"
#include "data/edit.h"
#include "data/job_warnings.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

Task<> customerSaidYes(QString jobId) {
    if (!store->job(jobId) || !mayChangeData()) co_return;
    edit([&](AppStore& shop) { shop.approveQuote(shop.job(jobId)); });
    const auto deposit = depositFor(*store->job(jobId), store->settings);
    if (!deposit) co_return;
    const bool take = co_await confirm(
        {.title = tr("Take a deposit of {amount}?", {{"amount", fmtMoney(*deposit)}}),
         .message =
             tr("The shop asks for a deposit on repairs of this size. It is taken off the final bill."),
         .confirmLabel = tr("Take the deposit")});
    if (take && store->job(jobId)) co_await takePayment(jobId, deposit);
}

// Whether to charge for the diagnosis; none when the question was left.
static Task<std::optional<bool>> askForFee(QString message, double fee) {
    const auto content = [=](LeaveWith<bool> leave) {
        const auto question = tr("Charge the diagnosis fee of {amount}?", {{"amount", fmtMoney(fee)}});
        return dialogPanel({.title = tr("Customer said no?"),
                            .body = column({text(message).color(theme::secondary), text(question)}).gap(16),
                            .actions = {textButton(tr("Cancel"), [leave] { leave(); }),
                                        outlinedButton(tr("No charge"), [leave] { leave(false); }),
                                        filledButton(tr("Charge the fee"), [leave] { leave(true); })},
                            .width = 500});
    };
    co_return co_await ask<bool>(content);
}

Task<> customerSaidNo(QString jobId) {
    if (!store->job(jobId) || !mayChangeData()) co_return;
    const QString message =
        tr("Nothing is repaired. The job moves to Ready to collect so the device can be handed back.");
    std::optional<bool> charge;
    if (const double fee = store->settings.diagnosisFee; fee > 0) {
        charge = co_await askForFee(message, fee);
    } else {
        const bool no = co_await confirm(
            {.title = tr("Customer said no?"), .message = message, .confirmLabel = tr("Customer said no")});
        if (no) charge = false;
    }
    if (charge && store->job(jobId))
        edit([&](AppStore& shop) { shop.declineQuote(shop.job(jobId), *charge); });
}
