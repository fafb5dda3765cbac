#include "data/store.h"
#include "models/format.h"
#include "ui/documents/sale_papers.h"
#include "ui/job/e_invoice.h"
#include "ui/job/money_panels.h"
#include "ui/kit/controls.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"
#include "util/money.h"

static Element noteRow(const Job& job, const CreditNote& note) {
    QStringList about{fmtDate(note.date)};
    if (!note.reason.isEmpty()) about << note.reason;
    if (note.refundAmount != 0)
        about << tr("Refunded by {method}", {{"method", store->settings.methodName(note.refundMethod)}});
    if (note.movedToCredit != 0) about << tr("Kept as credit for {name}", {{"name", customerOf(job)}});
    if (const double deducted = note.deducted(); deducted > 0)
        about << tr("Deducted from the amount owed") + ": " + fmtMoney(deducted);
    auto words = column({text(note.number + " · " + fmtMoney(note.totals().gross)).weight(theme::semibold),
                         caption(about.join(" · "))});
    const QString jobId = job.id, noteId = note.id;
    return row({words.grow(),
                when(sendsEInvoices(job),
                     [&] {
                         return iconButton("receipt_long", tr("E-credit note (OIOUBL)"),
                                           [=] { return exportECreditNote(jobId, noteId); });
                     }),
                iconButton("print", tr("Print"), [=] { return printCreditNote(jobId, noteId); })})
        .gap(4)
        .key(note.id);
}

Element creditNotesPanel(const Job& job) {
    const bool canCredit = job.invoiceNumber && job.status != JobStatus::cancelled &&
                           store->creditableAmount(store->job(job.id)) > moneyTolerance;
    if (!canCredit && job.creditNotes.isEmpty()) return {};
    MoneyPanel parts{.title = tr("Credit notes")};
    if (canCredit)
        parts.end = {
            flush(textButton(tr("Credit note"), [id = job.id] { return creditJob(id); })).height(34)};
    if (job.creditNotes.isEmpty())
        parts.about = caption(
            tr("Correct or reverse the invoice with a credit note. The invoice itself never changes."));
    else
        parts.body = {
            column(each(job.creditNotes, [&](const CreditNote& one) { return noteRow(job, one); })).gap(8)};
    return moneyPanel(std::move(parts));
}
