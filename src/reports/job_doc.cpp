#include "reports/job_doc.h"

#include "reports/document_language.h"
#include "reports/intake_receipt.h"
#include "reports/job_bills.h"
#include "reports/job_label.h"
#include "reports/repair_form_paper.h"
#include "reports/service_report.h"

#include <array>

namespace {

struct Kind {
    JobDocText text;
    const char* filePrefix;
    QByteArray (*build)(const JobRecords&, const Issuer&);
};

const Kind& kindOf(JobDoc doc) {
    static constexpr std::array kinds{
        Kind{{trLater("Repair receipt"),
              trLater("Given at drop-off: device, condition, photos and signature")},
             "Receipt_",
             buildIntakeReceipt},
        Kind{{trLater("European Repair Information Form"),
              trLater("Free, binding repair offer under EU rules (Directive 2024/1799)")},
             "Repair-information-form_",
             buildRepairInformationForm},
        Kind{{trLater("Device label"), trLater("QR label with job number for the device or bag")},
             "Label_",
             buildLabel},
        Kind{{trLater("Quote"), trLater("Price for the customer to approve")}, "Quote_", buildQuote},
        Kind{{trLater("Invoice"), trLater("Numbered invoice with payments and balance")},
             "Invoice_",
             buildInvoice},
        Kind{{trLater("Service report"), trLater("Checks, health score, repair work and warranty")},
             "",
             buildServiceReport},
    };
    static_assert(!isDeclared<JobDoc(kinds.size())>(), "a document is missing here");
    return kinds[std::size_t(doc)];
}

} // namespace

JobDocText textOf(JobDoc doc) { return kindOf(doc).text; }

QString fileNameOf(JobDoc doc, const Job& job) {
    const QString number = doc == JobDoc::invoice ? job.invoiceNumber.value_or(job.number) : job.number;
    return kindOf(doc).filePrefix + number + ".pdf";
}

paper::PageFormat formatOf(JobDoc doc, const AppSettings& settings) {
    if (doc == JobDoc::label) return labelFormat(settings.labelSize);
    return paper::a4(paper::Sides::all(20 * paper::perMillimetre));
}

QByteArray build(JobDoc doc, const JobRecords& records, const Issuer& issuer) {
    const Customer* customer = records.customer ? &*records.customer : nullptr;
    return inDocumentLanguage(issuer.settings, customer, [&] { return kindOf(doc).build(records, issuer); });
}
