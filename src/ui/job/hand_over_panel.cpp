#include "data/store.h"
#include "models/format.h"
#include "reports/repair_form.h"
#include "ui/documents/document_card.h"
#include "ui/job/e_invoice.h"
#include "ui/job/money_panels.h"
#include "ui/job/repair_form_panel.h"
#include "ui/kit/controls.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picture.h"
#include "ui/shop/open.h"

static Element collecting(const Job& job) {
    auto words =
        caption(tr("When the customer picks up the device: take payment, then hand over with a signature."));
    const auto collect = outlinedButton(tr("Collect"), [id = job.id] {
                             return collectJob(id);
                         }).enabled(job.status != JobStatus::cancelled);
    return row({words.grow(), collect}).gap(24);
}

Element handOverPanel(const Job& job) {
    MoneyPanel parts{.title = tr("4 · Hand-over")};
    if (job.status == JobStatus::collected)
        parts.about =
            text(tr("Collected {date}", {{"date", fmtDateTime(job.completedAt.value_or(job.updatedAt))}}))
                .color(theme::good);
    else
        parts.about = collecting(job);
    if (job.collectionSignature)
        parts.body.push_back(box(pictureFile(store->mediaFile(*job.collectionSignature)).whole().height(110))
                                 .look({.fill = theme::white, .radius = 14})
                                 .padding(12, 8));
    parts.body.push_back(documentCard(job.id, JobDoc::report));
    return moneyPanel(std::move(parts));
}

Element moreDocumentsPanel(const Job& job) {
    const bool withForm = usesRepairForm(store->settings),
               withEInvoice = sendsEInvoices(job) && job.invoiceNumber;
    QStringList names;
    if (withForm) names << tr("EU repair information form");
    if (withEInvoice) names << tr("E-invoice (OIOUBL)");
    if (names.isEmpty()) return {};
    const auto body = [=, id = job.id] {
        Elements all;
        if (withForm) all.push_back(repairFormPanel(id));
        if (withEInvoice)
            all.push_back(row({outlinedButton(
                tr("E-invoice (OIOUBL)"), [id] { return exportEInvoice(id); }, "receipt_long")}));
        return column(std::move(all)).gap(20);
    };
    return panel(expandable(tr("More documents"), names.join(" · "), body)).padding(22, 16);
}
