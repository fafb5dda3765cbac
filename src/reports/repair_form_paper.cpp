/*
 * Sets the repair information form as an A4 document. `repairFormData` delivers the rows, and here
 * they become questions with answers, in two parts under a band each, followed by the notice and
 * the signatures. What the rows say and whether they are missing is decided there; this code only
 * chooses how they look.
 */
#include "reports/repair_form_paper.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/pdf_kit.h"
#include "reports/repair_form.h"

using namespace paper;

namespace {

// The band stays with what follows, so that no page ends with the title of a part.
BlockPtr band(const QString& title) {
    return keptWithNext(
        {space(12),
         box(text(title, {.size = 9.5, .bold = true}), {.padding = Sides::even(8, 5), .fill = panel}),
         space(4)});
}

// What isn't known yet is filled in by hand.
BlockPtr answer(const RepairFormRow& row) {
    // A missing row gets a line to write on, even if it has part of a value. An empty row that
    // isn't missing gets a dash, to show that it wasn't forgotten.
    if (row.missing) return column({space(11), line(muted, 0.5)});
    return text(row.value.isEmpty() ? "–" : row.value);
}

BlockPtr question(const RepairFormRow& row) {
    // `paper::row` is written out because the parameter `row` hides the function. Number and label
    // have fixed widths, so the answers of all questions begin at the same place.
    const BlockPtr content =
        paper::row({fixed(18, text(row.number, {.color = muted, .size = 8})),
                    fixed(170, text(row.label, {.size = 8.5, .bold = true})), gap(10), flexible(answer(row))},
                   Stand::baseline);
    return column({box(content, {.padding = Sides::even(0, 6)}), line(rule, 0.5)});
}

BlockPtr signatures(const Job& job, const Issuer& issuer) {
    // Without a technician the label names just the role, and the space is still there to sign.
    const QString repairer =
        job.technician.isEmpty() ? tr("Repairer") : tr("Repairer: {name}", {{"name", job.technician}});
    return row({flexible(signature({tr("Accepted by the consumer (signature and date)")}, issuer)), gap(30),
                flexible(signature({repairer}, issuer))});
}

} // namespace

QByteArray buildRepairInformationForm(const JobRecords& records, const Issuer& issuer) {
    const Job& job = records.job;
    // The pointer to the device points into `records`, which outlives this call.
    const RepairFormData form =
        repairFormData(job, issuer.settings, records.customer ? records.customer->name : QString(),
                       records.device ? &*records.device : nullptr);

    Blocks body{boxOfFacts({labelled(tr("Issued"), fmtDate(form.issued)),
                            labelled(tr("Valid until"), fmtDate(form.validUntil)),
                            labelled(tr("For"), form.customerName)})};
    body.push_back(band(tr("Part I · Identity and contact details of the repairer")));
    for (const RepairFormRow& row : form.repairer) body.push_back(question(row));
    body.push_back(band(tr("Part II · Repair service")));
    for (const RepairFormRow& row : form.service) body.push_back(question(row));
    // The notice is kept with the signatures, so the conditions stand on the page that is signed.
    add(body, {keptWithNext(
                   {space(14), text(repairFormNotice(issuer.settings, form), {.color = muted, .size = 8})}),
               signatures(job, issuer)});
    return PdfKit(issuer).a4Document(
        tr("European Repair Information Form {number}", {{"number", job.number}}), job.number,
        tr("European Repair Information Form"), std::move(body));
}
