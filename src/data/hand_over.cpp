#include "data/hand_over.h"
#include "util/money.h"

#include <cmath>

static double creditOf(const AppStore& shop, const Job& job) {
    const Ref<Customer> customer = shop.customer(job.customerId);
    return customer ? customer->credit : 0;
}

HandOverAmounts handOverAmounts(const AppStore& shop, const Job& job, const HandOverTerms& terms) {
    HandOverAmounts amounts;
    const double balance = job.balance(shop.settings);
    if (terms.useCredit) amounts.credit = std::max(0.0, std::min(creditOf(shop, job), balance));
    const double due = balance - amounts.credit;
    if (due <= moneyTolerance) return amounts;

    amounts.due = due;
    if (terms.withoutPayment) {
        amounts.unpaid = due;
    } else if (terms.part) {
        amounts.paid = *terms.part;
        amounts.unpaid = due - amounts.paid;
    } else {
        amounts.paid = terms.method.isEmpty() ? roundToCents(due) : shop.inHand(terms.method, due);
        // Settles the job to the last fraction of a cent, without those of the arithmetic.
        amounts.rounding = std::round((due - amounts.paid) * 1e6) / 1e6;
    }
    return amounts;
}

void handOver(AppStore& shop, const QString& jobId, const HandOverTerms& terms, const QString& tracking) {
    const AppStore::Edit edit(shop);
    const Ref<Job> job = shop.job(jobId);
    if (!job) throw Refusal(tr("This job was deleted."));
    const HandOverAmounts amounts = handOverAmounts(shop, *job, terms);
    if (amounts.credit > moneyTolerance) shop.payWithCredit(job, amounts.credit);
    std::optional<Payment> payment;
    if (amounts.due > 0 && !terms.withoutPayment)
        payment = Payment{.amount = amounts.paid, .method = terms.method, .rounding = amounts.rounding};
    job->byPost ? shop.shipBack(job, payment, tracking) : shop.handOver(job, payment);
}
