#include "models/combined_invoice.h"

#include "models/fields.h"
#include "models/job.h"
#include "models/settings.h"
#include "util/money.h"

bool CombinedInvoice::bills(const Job& job) const {
    return job.invoiceNumber == number && job.status != JobStatus::cancelled;
}

double CombinedInvoice::balance(const std::vector<const Job*>& jobs, const AppSettings& settings) const {
    double sum = 0;
    bool anyOwed = false;
    for (const Job* job : jobs) {
        if (!bills(*job)) continue;
        sum += job->exactBalance(settings);
        anyOwed |= job->balance(settings) > moneyTolerance;
    }
    // Jobs that are each paid to the smallest coin owe nothing together either.
    const double open = settings.payable(sum);
    return anyOwed ? open : std::min(0.0, open);
}

template <class V> void CombinedInvoice::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("customerId", customerId);
    v("jobIds", jobIds);
    v("date", date);
    v("dueDays", dueDays);
}
QUELMO_FIELDS(CombinedInvoice)
