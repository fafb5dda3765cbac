#include "reports/job_bills.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"
#include "util/money.h"

using namespace paper;
using std::chrono::hours;

namespace {

Blocks named(const QString& heading, const QString& repair) {
    if (repair.trimmed().isEmpty()) return {};
    return {paper::heading(heading), text(repair, {.size = 10, .bold = true})};
}

BlockPtr approval(const Issuer& issuer) {
    return keptWithNext(
        {heading(tr("Approval")),
         text(
             tr("Please confirm this quote by signing below or replying to us. Work starts once we have your "
                "approval.")),
         space(4), text(issuer.settings.reportTermsText(), {.color = muted, .size = 8}), space(26)});
}

struct Invoice {
    const JobRecords& records;
    const Issuer& issuer;
    const Job& job = records.job;
    const AppSettings& settings = issuer.settings;

    const bool issued = job.invoiceNumber.has_value();
    const QString number = job.invoiceNumber.value_or(tr("DRAFT"));
    const QString reference = tr("Invoice {number}", {{"number", number}});
    const Time date = job.invoiceDate.value_or(Time::now());
    const Time due = job.dueDate().value_or(date.plusDays(settings.paymentTermsDays));
    const double balance = job.owed(settings);
    const bool isOff = job.status == JobStatus::cancelled && balance <= moneyTolerance;
    const bool paid = isOff || job.payState(settings) == PayState::paid;

    BlockPtr details() const {
        QString device;
        if (records.device) {
            device = records.device->title();
            if (const QString& serial = records.device->serial; !serial.isEmpty())
                device += " · " + tr("S/N {serial}", {{"serial", serial}});
        }
        return titledBox(tr("Invoice details"),
                         {labelled(tr("Invoice no."), number), labelled(tr("Invoice date"), fmtDate(date)),
                          labelled(tr("Due date"), fmtDate(due)), labelled(tr("Job no."), job.number),
                          labelled(tr("Your reference"), job.customerRef.trimmed()),
                          labelled(tr("Device"), device)});
    }

    Blocks warranty() const {
        Blocks blocks{heading(tr("Warranty and terms"))};
        if (job.warrantyDays > 0)
            blocks.push_back(keptWithNext({text(trn(job.warrantyDays, "Warranty: {n} day from collection.",
                                                    "Warranty: {n} days from collection."),
                                                {.bold = true}),
                                           space(2)}));
        blocks.push_back(text(settings.reportTermsText(), {.color = muted, .size = 8}));
        return blocks;
    }

    Blocks body() const {
        Blocks body{row(
            {flexible(customerBox(records.customer, settings, tr("Bill to"))), gap(10), flexible(details())},
            Stand::equal)};
        add(body, named(tr("Work carried out"), job.repairTitle));
        add(body, {heading(tr("Specification")), linesWithSums(job, settings)});
        add(body, paymentsReceived(job.payments, job.creditNotes, job.invoiceNumber.value_or(QString())));
        add(body, {space(10), isOff ? amountBox(tr("Nothing to pay"), 0, true) : dueBox(balance, paid, due)});
        if (!paid) add(body, howToPay(settings, reference, issued ? balance : 0));
        add(body, warranty());
        if (issued) add(body, PdfKit(issuer).reviewInvite());
        if (job.collectionSignature) {
            const Signature collected{tr("Collected by customer"), job.collectionSignature,
                                      job.collectionSignedAt};
            add(body, {space(20), box(signature(collected, issuer), {.width = 240})});
        }
        return body;
    }
};

} // namespace

QByteArray buildQuote(const JobRecords& records, const Issuer& issuer) {
    const Job& job = records.job;
    const Time date = job.quoteSentAt.value_or(Time::now());
    const Time until = date.plusDays(issuer.settings.quoteValidDays);
    Blocks body{row({flexible(customerBox(records.customer, issuer.settings, tr("Customer"))), gap(10),
                     flexible(deviceBox(records.device))},
                    Stand::equal),
                facts({labelled(tr("Date"), fmtDate(date)), labelled(tr("Valid until"), fmtDate(until)),
                       labelled(tr("Technician"), job.technician)})};
    add(body, section(tr("Reported problem"), job.problem));
    add(body, section(tr("Diagnosis"), job.findings));
    add(body, named(tr("Proposed repair"), job.repairTitle));
    add(body, {heading(tr("Price")), job.lineItems.isEmpty()
                                         ? text(tr("No parts or labour added yet."), {.color = muted})
                                         : linesWithSums(job, issuer.settings)});
    const BlockPtr sign = signature({tr("Customer approval (signature and date)")}, issuer);
    add(body, {approval(issuer), row({flexible(sign), gap(30), flexible(space(0))})});
    return PdfKit(issuer).a4Document(tr("Quote {number}", {{"number", job.number}}), job.number, tr("Quote"),
                                     std::move(body));
}

QByteArray buildInvoice(const JobRecords& records, const Issuer& issuer) {
    const Invoice invoice{records, issuer};
    return PdfKit(issuer).a4Document(invoice.reference, invoice.number,
                                     invoice.issued ? tr("Invoice") : tr("Invoice (draft)"), invoice.body());
}
