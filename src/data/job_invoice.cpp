#include "data/job_invoice.h"

#include <algorithm>

Ref<CombinedInvoice> combinedInvoiceOf(const AppStore& store, const Job& job) {
    const Ref<CombinedInvoice> invoice = store.combinedInvoice(job.combinedInvoiceId);
    return invoice && job.invoiceNumber == invoice->number ? invoice : nullptr;
}

double amountToPay(const AppStore& store, const Job& job) {
    const Ref<CombinedInvoice> invoice = combinedInvoiceOf(store, job);
    return std::max(0.0, invoice ? store.invoiceBalance(*invoice) : job.balance(store.settings));
}
