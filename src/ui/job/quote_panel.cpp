#include "data/store.h"
#include "models/format.h"
#include "reports/repair_form.h"
#include "ui/documents/document_card.h"
#include "ui/job/binding_quote.h"
#include "ui/job/job_actions.h"
#include "ui/job/money_panels.h"
#include "ui/kit/controls.h"
#include "ui/shop/quote_answer.h"

static QString whatToDo(const Job& job) {
    if (job.status == JobStatus::cancelled) return {};
    if (job.approved) return tr("Approved by the customer.");
    if (stepOf(job.status) >= stepOf(JobStatus::ready)) // too late for a quote
        return job.declinedLines.isEmpty() ? QString() : tr("Declined by the customer.");
    return job.lineItems.isEmpty() ? tr("Add parts and labour on the Repair tab, then send the quote.")
                                   : tr("Send the quote and wait for approval before starting the repair.");
}

static Elements quoteActions(const Job& job) {
    if (job.status == JobStatus::cancelled) return {};
    const QString id = job.id;
    const bool hasLines = !job.lineItems.isEmpty();
    Elements all;
    if (usesRepairForm(store->settings) && !job.approved)
        all.push_back(
            outlinedButton(job.formIssuedAt ? tr("Give 30-day quote again") : tr("Give as 30-day quote"),
                           [id] { return giveBindingQuote(id); })
                .enabled(hasLines));
    if (!job.quoteSentAt)
        all.push_back(outlinedButton(tr("Mark as sent"), [id] { return sendQuote(id); })
                          .enabled(hasLines)
                          .key("send")); // a double click must not be the customer's yes, which follows it
    if (!job.approved && stepOf(job.status) < stepOf(JobStatus::ready)) {
        all.push_back(outlinedButton(tr("Customer said yes"), [id] { return customerSaidYes(id); }));
        if (job.status == JobStatus::awaitingApproval && !job.invoiceNumber)
            all.push_back(textButton(tr("Customer said no"), [id] { return customerSaidNo(id); }));
    }
    return all;
}

Element quotePanel(const Job& job) {
    MoneyPanel parts{.title = tr("1 · Quote")};
    if (const QString todo = whatToDo(job); !todo.isEmpty()) parts.about = caption(todo);
    if (job.quoteSentAt) parts.mark = greyPill(tr("Sent {date}", {{"date", fmtDate(*job.quoteSentAt)}}));
    if (Elements actions = quoteActions(job); !actions.empty())
        parts.body.push_back(wrap(std::move(actions)));
    parts.body.push_back(documentCard(job.id, JobDoc::quote, {.enabled = !job.lineItems.isEmpty()}));
    return moneyPanel(std::move(parts));
}
