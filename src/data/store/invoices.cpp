#include "data/records.h"
#include "data/search_index.h"
#include "data/store.h"

// Billing jobs, one by one or several of a customer on one invoice.

static void bill(Job& job, const QString& number, Time date, const AppSettings& settings) {
    job.invoiceNumber = number;
    job.invoiceDate = date;
    job.dueDays = settings.paymentTermsDays;
    // The invoice keeps its amounts, whatever the settings become.
    if (!job.taxRate) job.taxRate = settings.taxRate;
    if (!job.pricesIncludeTax) job.pricesIncludeTax = settings.pricesIncludeTax;
}

QString AppStore::issueInvoice(Ref<Job> job) {
    const Edit edit(*this);
    job = storedOrGiven(job);
    if (job->invoiceNumber) return *job->invoiceNumber;
    if (job->status == JobStatus::cancelled)
        throw Refusal(tr("{number} is cancelled", {{"number", job->number}}));
    const QString number = issueNumber(NumberKind::invoice);
    Job& own = change(job);
    bill(own, number, Time::now(), settings);
    log(tr("Invoice {number} issued for {job}", {{"number", number}, {"job", own.number}}));
    systemNote(own, tr("Invoice {number} issued", {{"number", number}}));
    touch(own);
    return number;
}

Ref<CombinedInvoice> AppStore::issueCombinedInvoice(const QString& customerId, const Records<Job>& chosen) {
    const Edit edit(*this);
    requireMain();
    if (chosen.empty()) throw Refusal(tr("No jobs"));
    Records<Job> billed;
    for (const Ref<Job>& job : chosen) {
        const Ref<Job>& own = billed.emplace_back(stored(job));
        if (!own) throw Refusal(tr("{number} was deleted", {{"number", job->number}}));
        if (std::ranges::count(billed, own) > 1)
            throw Refusal(tr("{number} is chosen twice", {{"number", own->number}}));
        if (own->invoiceNumber)
            throw Refusal(tr("{number} already has an invoice", {{"number", own->number}}));
        if (own->status == JobStatus::cancelled)
            throw Refusal(tr("{number} is cancelled", {{"number", own->number}}));
    }

    CombinedInvoice invoice;
    invoice.number = issueNumber(NumberKind::invoice);
    invoice.customerId = customerId;
    invoice.dueDays = settings.paymentTermsDays;
    const Params what{{"number", invoice.number}};
    for (const Ref<Job>& one : billed) {
        Job& job = change(one);
        invoice.jobIds << job.id;
        bill(job, invoice.number, invoice.date, settings);
        job.combinedInvoiceId = invoice.id;
        touch(job);
        systemNote(job, tr("Billed on combined invoice {number}", what));
    }
    log(trn(double(billed.size()), "Combined invoice {number} issued for 1 job",
            "Combined invoice {number} issued for {n} jobs", what));
    const Ref<CombinedInvoice> issued = add(std::move(invoice));
    shareOverpaid(*issued);
    return issued;
}

Records<Job> AppStore::invoiceableJobs(const QString& customerId) const {
    Records<Job> found = recordsWhere(searchIndex->jobsOfCustomer(customerId), [](const Job& job) {
        return !job.linesFrozen() && !job.lineItems.isEmpty();
    });
    std::ranges::stable_sort(found, {}, [](const Ref<Job>& job) { return job->createdAt; });
    return found;
}

Records<CombinedInvoice> AppStore::invoicesOfCustomer(const QString& customerId) const {
    return newestFirst(
        recordsWhere(invoices, [&](const auto& invoice) { return invoice.customerId == customerId; }),
        &CombinedInvoice::date);
}

Ref<CombinedInvoice> AppStore::combinedInvoice(const std::optional<QString>& id) const {
    return id ? find<CombinedInvoice>(*id) : Ref<CombinedInvoice>();
}

Records<Job> AppStore::jobsOfInvoice(const CombinedInvoice& invoice) const {
    Records<Job> found;
    for (const QString& id : invoice.jobIds)
        if (const Ref<Job> billed = job(id)) found.push_back(billed);
    return found;
}

Records<Job> AppStore::liveJobsOfInvoice(const CombinedInvoice& invoice) const {
    return recordsWhere(jobsOfInvoice(invoice), [&](const Job& job) { return invoice.bills(job); });
}

double AppStore::invoiceTotal(const CombinedInvoice& invoice) const {
    double sum = 0;
    for (const Ref<Job>& job : jobsOfInvoice(invoice)) sum += job->totals(settings).gross;
    return sum;
}

double AppStore::invoiceBalance(const CombinedInvoice& invoice) const {
    std::vector<const Job*> billed;
    const Records<Job> all = jobsOfInvoice(invoice);
    for (const Ref<Job>& job : all) billed.push_back(job.get());
    return invoice.balance(billed, settings);
}
