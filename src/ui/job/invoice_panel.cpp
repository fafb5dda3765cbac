#include "data/job_invoice.h"
#include "models/format.h"
#include "ui/documents/combined_invoice_paper.h"
#include "ui/documents/document_card.h"
#include "ui/job/job_view.h"
#include "ui/job/money_panels.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/shop/allowed.h"

namespace {

class OrderNumber : public JobView {
public:
    explicit OrderNumber(const QString& jobId)
        : JobView(jobId) {}

private:
    Element build() override {
        return form.input(tr("Customer's order number (optional)"), &Job::customerRef)
            .help(tr("Printed on the invoice and sent in the e-invoice."));
    }
};

Task<> issueInvoice(QString jobId) {
    if (!allowed(Permission::invoices)) co_return;
    const bool wanted = co_await confirm(
        {.title = tr("Issue invoice?"),
         .message = tr("This job gets the next invoice number. Check the parts and labour first."),
         .confirmLabel = tr("Issue invoice")});
    if (!wanted || !store->job(jobId) || !allowed(Permission::invoices)) co_return;
    edit([&](AppStore& shop) { shop.issueInvoice(shop.job(jobId)); });
}

Element combinedInvoicePanel(const CombinedInvoice& invoice) {
    const Params what{{"number", invoice.number},
                      {"count", int(invoice.jobIds.size())},
                      {"total", fmtMoney(store->invoiceTotal(invoice))},
                      {"balance", fmtMoney(std::max(0.0, store->invoiceBalance(invoice)))}};
    const QString id = invoice.id;
    return moneyPanel(
        {.title = tr("2 · Invoice"),
         .mark = greyPill(invoice.number),
         .about = caption(
             tr("Billed on combined invoice {number} with {count} jobs: {total}, {balance} due.", what)),
         .body = {wrap({outlinedButton(tr("Preview / print"), [id] { return previewCombinedInvoice(id); }),
                        textButton(tr("Share"), [id] { return shareCombinedInvoice(id); })})}});
}

} // namespace

Element invoicePanel(const Job& job) {
    if (const Ref<CombinedInvoice> combined = combinedInvoiceOf(*store, job))
        return combinedInvoicePanel(*combined);
    const bool hasLines = !job.lineItems.isEmpty();
    MoneyPanel parts{.title = tr("2 · Invoice")};
    DocumentCardOptions card{.enabled = hasLines};
    if (job.invoiceNumber) {
        parts.mark = greyPill(*job.invoiceNumber);
        if (store->memberClient && AppStore::isTempNumber(*job.invoiceNumber) && !job.payments.isEmpty())
            parts.end = {pill(tr("Paid · receipt on its way"), theme::warning)};
    } else if (job.status == JobStatus::cancelled) {
        parts.about = caption(tr("A cancelled job gets no invoice."));
        return moneyPanel(std::move(parts));
    } else {
        parts.about = caption(
            tr("Issuing gives the invoice the next number in your series. Numbers are never reused."));
        const Ref<Customer> customer = store->customer(job.customerId);
        if (customer && customer->kind == CustomerKind::business)
            parts.body.push_back(view<OrderNumber>(job.id).key(job.id));
        parts.body.push_back(row({outlinedButton(tr("Issue invoice"), [id = job.id] {
                                      return issueInvoice(id);
                                  }).enabled(hasLines)}));
        card.subtitle = tr("Preview shows a draft until the invoice is issued.");
    }
    parts.body.push_back(documentCard(job.id, JobDoc::invoice, card));
    return moneyPanel(std::move(parts));
}
