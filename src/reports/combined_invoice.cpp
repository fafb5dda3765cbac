/*
 * Gathers the jobs billed on one invoice into a bundle of copies and lays that bundle out as an A4
 * PDF. `combinedBill` looks the records up in the store; from then on `buildCombinedInvoice` works
 * from the bundle and the issuer, without the store. The body runs from the customer and invoice
 * boxes through one table for each job, then the sums by tax rate, the payments and credit notes,
 * the amount due and the terms. The helpers between them each turn the bundle, or one job of it,
 * into blocks or sorted lists.
 */
#include "reports/combined_invoice.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"
#include "util/money.h"

#include <cmath>

using namespace paper;

namespace {

BlockPtr details(const CombinedBill& bill) {
    const CombinedInvoice& invoice = bill.invoice;
    return titledBox(tr("Invoice details"), {labelled(tr("Invoice no."), invoice.number),
                                             labelled(tr("Invoice date"), fmtDate(invoice.date)),
                                             labelled(tr("Due date"), fmtDate(invoice.dueDate())),
                                             labelled(tr("Jobs"), QString::number(bill.jobs.size()))});
}

QString headingOf(const JobRecords& records) {
    QStringList parts{records.job.number};
    if (records.device) {
        parts.push_back(records.device->title());
        if (const QString& serial = records.device->serial; !serial.isEmpty())
            parts.push_back(tr("S/N {serial}", {{"serial", serial}}));
    }
    // In Qt an empty string equals a null one, so this also drops a blank job number or device
    // title, which would otherwise leave a stray " · " in the heading.
    parts.removeAll(QString());
    return parts.join(" · ");
}

// What follows stays with the last line.
Blocks jobBlocks(const JobRecords& records, const AppSettings& settings, const Blocks& following) {
    const Job& job = records.job;
    // The totals only supply the tax rate and whether prices include it; the amount printed under
    // the table is the job's own line sum.
    const Totals totals = job.totals(settings);
    const QString tax = fmtTax(totals.rate);
    const QString label = totals.includesTax ? tr("Job total incl. {tax}", {{"tax", tax}})
                                             : tr("Job total excl. {tax}", {{"tax", tax}});
    Blocks blocks{heading(headingOf(records))};
    if (!job.repairTitle.trimmed().isEmpty())
        blocks.push_back(keptWithNext({text(job.repairTitle, {.bold = true}), space(4)}));
    // The foot is handed to the table instead of being added after it, so the job total, and for
    // the last job the sums of the whole invoice, belong to the table's end.
    Blocks foot{underAmounts({roundingRow(printedSum(job.lineItems), job.lineSum()),
                              sumRow(label, fmtMoney(job.lineSum()), cellText)})};
    add(foot, following);
    blocks.push_back(lineTable(job.lineItems, foot));
    return blocks;
}

// One tax for each rate, in the order of the jobs.
Sums sumsOf(const CombinedBill& bill, const AppSettings& settings) {
    Sums sums{.netLabel = tr("Net")};
    for (const JobRecords& records : bill.jobs) {
        const Totals totals = records.job.totals(settings);
        // The search below compares doubles exactly, so rates are first brought to two decimals:
        // 19.000001 and 19 both become 19 and share an entry. Jobs at 19, 7 and 19 percent give
        // two entries, 19 and then 7.
        const double rate = std::round(totals.rate * 100) / 100;
        sums.net += totals.net;
        sums.gross += totals.gross;
        const auto same = std::ranges::find(sums.taxes, rate, &TaxSum::rate);
        if (same != sums.taxes.end())
            same->tax += totals.tax;
        else
            sums.taxes.push_back({rate, totals.tax});
    }
    return sums;
}

QList<Payment> paymentsOf(const CombinedBill& bill) {
    QList<Payment> payments;
    for (const JobRecords& records : bill.jobs) payments += records.job.payments;
    // Payments were collected job by job and are put in order of time here; those of the same
    // moment keep the order of their jobs.
    std::ranges::stable_sort(payments, {}, &Payment::at);
    return payments;
}

QList<CreditNote> creditsOf(const CombinedBill& bill) {
    QList<CreditNote> credits;
    for (const JobRecords& records : bill.jobs) credits += records.job.creditNotes;
    std::ranges::stable_sort(credits, {}, &CreditNote::date);
    return credits;
}

} // namespace

// The customer is looked up once and given to each job's records. A customer or device that the
// store doesn't find becomes an empty optional, which the headings and boxes have to allow for.
CombinedBill combinedBill(const AppStore& store, const CombinedInvoice& invoice) {
    CombinedBill bill{invoice, copyOf(store.customer(invoice.customerId)), {}};
    for (const auto& job : store.jobsOfInvoice(invoice))
        bill.jobs.push_back({*job, bill.customer, copyOf(store.device(job->deviceId))});
    return bill;
}

QString fileNameOf(const CombinedInvoice& invoice) { return "Invoice_" + invoice.number + ".pdf"; }

QByteArray buildCombinedInvoice(const CombinedBill& bill, const Issuer& issuer) {
    const AppSettings& settings = issuer.settings;
    const CombinedInvoice& invoice = bill.invoice;
    const QString reference = tr("Invoice {number}", {{"number", invoice.number}});

    // These point into `bill.jobs`, so the bill must outlive them; it is const here, and nothing
    // moves its jobs.
    std::vector<const Job*> jobs;
    for (const JobRecords& records : bill.jobs) jobs.push_back(&records.job);
    const double balance = invoice.balance(jobs, settings);
    const bool anyLeft = std::ranges::any_of(jobs, [&](const Job* job) { return invoice.bills(*job); });
    // Paid needs at least one job that the invoice still bills, so a balance of 0 on an invoice
    // that all jobs have left isn't shown as paid. A balance below zero counts as paid too.
    const bool paid = anyLeft && balance <= moneyTolerance;

    Blocks body{
        row({flexible(customerBox(bill.customer, settings, tr("Bill to"))), gap(10), flexible(details(bill))},
            Stand::equal)};
    const Blocks total{space(10), sums(sumsOf(bill, settings), 250)};
    // The last job is found by its address, not by its contents, so two equal records can't both
    // receive the sums.
    for (const JobRecords& records : bill.jobs)
        add(body, jobBlocks(records, settings, &records == &bill.jobs.back() ? total : Blocks()));
    // Without jobs there is no table to carry the sums, so they are added on their own.
    if (bill.jobs.isEmpty()) add(body, total);
    add(body, paymentsReceived(paymentsOf(bill), creditsOf(bill), invoice.number));
    add(body, {space(10), dueBox(balance, paid, invoice.dueDate())});
    if (!paid) add(body, howToPay(settings, reference, balance));
    add(body,
        {heading(tr("Warranty and terms")), text(settings.reportTermsText(), {.color = muted, .size = 8})});
    add(body, PdfKit(issuer).reviewInvite());
    return PdfKit(issuer).a4Document(reference, invoice.number, tr("Invoice"), std::move(body));
}
