#include "data/edit.h"
#include "models/format.h"
#include "ui/job/cross.h"
#include "ui/job/money_panels.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"
#include "util/money.h"

static Task<> removePayment(QString jobId, Payment payment) {
    if (!allowed(Permission::remove)) co_return;
    if (store->isVoucherMethod(payment.method) && !mainReachable()) co_return;
    const bool sure = co_await confirm(
        {.title = tr("Remove payment?"),
         .message = tr("{amount} on {date} will be removed.",
                       {{"amount", fmtMoney(payment.amount)}, {"date", fmtDate(payment.at)}}),
         .confirmLabel = tr("Remove"),
         .destructive = true});
    if (!sure || !store->job(jobId) || !allowed(Permission::remove)) co_return;
    edit([&](AppStore& shop) { shop.removePayment(shop.job(jobId), payment); });
}

static void payWithCredit(const QString& jobId) {
    edit([&](AppStore& shop) {
        if (const Ref<Job> job = shop.job(jobId)) shop.payWithCredit(job, job->balance(shop.settings));
    });
}

static Element paymentRow(const Job& job, const Payment& payment) {
    QStringList about{fmtDate(payment.at)};
    if (payment.isBack())
        about << (store->isCreditMethod(payment.method)
                      ? tr("Kept as credit")
                      : tr("Refunded by {method}",
                           {{"method", store->settings.methodLabel(payment.method)}}));
    else if (!payment.method.isEmpty())
        about << store->settings.methodLabel(payment.method);
    if (!payment.note.isEmpty()) about << payment.note;
    if (std::abs(payment.rounding) > moneyTolerance)
        about << tr("rounding {amount}", {{"amount", fmtMoney(payment.rounding)}});
    return row({column({text(fmtMoney(payment.amount)).weight(theme::semibold),
                        caption(about.join(" · ")).lines(2)})
                    .grow(),
                cross(tr("Remove payment"), [id = job.id, payment] { return removePayment(id, payment); })})
        .minHeight(46)
        .key(payment.id);
}

static Elements waysToPay(const Job& job) {
    Elements all;
    const Ref<Customer> customer = store->customer(job.customerId);
    const bool isOwed = job.owed(store->settings) > moneyTolerance;
    if (isOwed && customer && customer->credit > moneyTolerance)
        all.push_back(chip(
            tr("Use credit ({amount})", {{"amount", fmtMoney(customer->credit)}}),
            [id = job.id] { payWithCredit(id); }, "account_balance_wallet"));
    if (isOwed && !store->giftCards.empty())
        all.push_back(chip(
            tr("Pay with a gift card"), [id = job.id] { return payWithGiftCard(id); }, "card_giftcard"));
    return all;
}

Element paymentsPanel(const Job& job) {
    MoneyPanel parts{.title = tr("3 · Payments")};
    Elements ways = waysToPay(job);
    if (ways.size() == 1) parts.end = std::exchange(ways, {});
    parts.end.push_back(
        flush(textButton(tr("Record payment"), [id = job.id] { return takePayment(id, {}); })).height(34));
    if (!ways.empty()) parts.body.push_back(wrap(std::move(ways)));
    if (job.payments.isEmpty())
        parts.about = caption(tr("No payments recorded."));
    else
        parts.body.push_back(
            column(each(job.payments, [&](const Payment& one) { return paymentRow(job, one); })).gap(8));
    return moneyPanel(std::move(parts));
}
