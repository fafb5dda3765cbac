#include "data/job_invoice.h"
#include "util/money.h"

#include <algorithm>

Ref<CombinedInvoice> combinedInvoiceOf(const AppStore& store, const Job& job) {
    const Ref<CombinedInvoice> invoice = store.combinedInvoice(job.combinedInvoiceId);
    return invoice && job.invoiceNumber == invoice->number ? invoice : nullptr;
}

double amountToPay(const AppStore& store, const Job& job) {
    const Ref<CombinedInvoice> invoice = combinedInvoiceOf(store, job);
    return std::max(0.0, invoice ? store.invoiceBalance(*invoice) : job.owed(store.settings));
}

double amountToGiveBack(const AppStore& store, const Job& job) {
    double excess = -job.owed(store.settings);
    if (excess <= moneyTolerance) return 0;
    const Ref<CombinedInvoice> invoice = combinedInvoiceOf(store, job);
    if (invoice && job.status != JobStatus::cancelled)
        excess = std::min(excess, -store.invoiceBalance(*invoice));
    return excess > moneyTolerance ? excess : 0;
}

Payment paymentBack(const AppStore& store, const Job& job, const QString& method) {
    const double excess = amountToGiveBack(store, job);
    const double amount = store.inHand(method, excess);
    return {.amount = 0 - amount,
            .method = method,
            .rounding = store.isCashMethod(method) ? roundToCents(amount - excess) : 0};
}
