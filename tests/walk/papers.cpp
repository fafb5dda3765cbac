/*
 * Makes the shop's papers as PDFs, saves a picture of each page and searches its text for English
 * and for signs of cutting. makePapers() picks records from the store and hands one task at a time
 * to paper(), which waits for the PDF and notes what it finds. The shop must be filled first, as
 * the first or last record of several lists is used.
 */
#include "data/edit.h"
#include "reports/business_report_paper.h"
#include "reports/credit_note_paper.h"
#include "reports/day_report.h"
#include "reports/gift_card_paper.h"
#include "reports/pdf_preview.h"
#include "reports/pdf_reader.h"
#include "reports/price_tags.h"
#include "reports/purchase_order_paper.h"
#include "reports/sale_receipt.h"
#include "reports/verification_report.h"
#include "support/wait.h"
#include "ui/documents/reports.h"
#include "walk/walk.h"

// A phone report made up by hand: the battery health of 79% is marked for attention and the other
// rows are normal, so both kinds get printed.
static DeviceReport phoneReport() {
    using enum RowStatus;
    DeviceReport report;
    report.platform = "iOS", report.model = "iPhone 13 Pro", report.brand = "Apple",
    report.os = DeviceOs::ios;
    report.batteryHealth = 79, report.serial = "G6TF90XQ0D8Y";
    report.sections = {{"Battery", {{"Battery health", "79%", attention}, {"Charge cycles", "812", normal}}},
                       {"Storage", {{"Free space", "41.6 GB (35%)", normal}}},
                       {"Activation and security", {{"Find My (Activation Lock)", "Off", normal}}}};
    return report;
}

void Walk::paper(const QString& name, Task<QByteArray> made) {
    QByteArray pdf;
    try {
        pdf = finished(std::move(made));
    } catch (const std::exception& error) {
        // A paper that fails becomes a note and the next ones still get their turn. It takes no
        // number, as count has not gone up yet.
        return note("Could not be made", error.what(), "paper " + name);
    }
    const PdfPreview preview(pdf);
    const PdfReader reader(pdf);
    ++count;
    for (int page = 0; page < preview.pageCount(); ++page) {
        const int width = preview.pageSize(page).width() > 400 ? 1000 : 600;
        // Pages after the first carry their number: with count at 7, "007 paper Business
        // report.png" is followed by "007 paper Business report 2.png".
        preview.image(page, width)
            .save(QString("%1/%2 paper %3%4.png")
                      .arg(folder)
                      .arg(count, 3, 10, QChar('0'))
                      .arg(name, page ? QString(" %1").arg(page + 1) : QString()));
        const QStringList lines = reader.text(page).split('\n');
        for (const QString& line : lines) {
            if (const QString found = english.in(line.trimmed()); !found.isEmpty())
                note("English", line.trimmed() + "   [" + found + "]", "paper " + name);
            // An ellipsis may also belong to the text itself, so this is a hint and no proof.
            if (line.contains(u'…')) note("Cut, perhaps", line.trimmed(), "paper " + name);
        }
    }
}

void Walk::makePapers() {
    english.readData();
    ReportService& service = reports();
    // Goes through a copy of the list, as paper() waits for each task and the store may change
    // meanwhile.
    for (const Ref<Job>& job : Records<Job>(store->jobs)) {
        const bool invoiced = job->invoiceNumber.has_value();
        // A job on a combined invoice has no invoice of its own to print here; one such invoice is
        // made after the loop. A job with neither invoice nor steps is passed over.
        if (job->combinedInvoiceId || (!invoiced && job->steps.isEmpty())) continue;
        // Both sides of the test below must agree: an invoiced job gets the invoice and the
        // report, another one the intake, the repair form and the quote.
        for (const JobDoc doc :
             {JobDoc::intake, JobDoc::repairForm, JobDoc::quote, JobDoc::invoice, JobDoc::report})
            if (invoiced == (doc == JobDoc::invoice || doc == JobDoc::report))
                paper(QString("%1 %2").arg(textOf(doc).title, job->number), service.build(doc, *job));
        for (const CreditNote& credit : job->creditNotes) {
            const CreditNotePaper credited{credit, *store->customer(job->customerId), job->number};
            paper("Credit note", service.build(credited.customer, [credited](const Issuer& issuer) {
                return buildCreditNote(credited, issuer);
            }));
        }
    }
    paper("Combined invoice", service.build(*store->invoices.front()));

    for (const LabelSize size : allOf<LabelSize>()) {
        // The size reaches the paper through the settings and not through the build calls, so it
        // must be set before them. The last one stays set.
        edit([size](AppStore& shop) { shop.settings.labelSize = size; });
        const QString name = QString::fromUtf8(nameOf(size));
        paper("Label " + name, service.build(JobDoc::label, *store->jobs.front()));
        const QList<PriceItem> items{*store->items.front(), *store->items.back()};
        paper("Price tags " + name, service.buildForScreen([items](const Issuer& issuer) {
            return buildPriceTags(items, issuer);
        }));
    }
    for (const ReceiptFormat format : allOf<ReceiptFormat>()) {
        edit([format](AppStore& shop) { shop.settings.receiptFormat = format; });
        const QString name = QString::fromUtf8(nameOf(format));
        for (const Ref<Sale>& sale : {store->sales.front(), store->sales.back()})
            paper("Receipt " + name + ' ' + sale->number, service.build({}, [sale](const Issuer& issuer) {
                return buildSaleReceipt(*sale, {}, issuer);
            }));
        paper("Day report " + name,
              service.buildForScreen([day = store->cashUps.front()](const Issuer& issuer) {
                  return buildDayReport(*day, issuer);
              }));
        paper("Gift card " + name,
              service.buildForScreen([card = store->giftCards.front()](const Issuer& issuer) {
                  return buildGiftCardPdf(*card, issuer);
              }));
    }
    // The month that holds the date main.cpp sets the clock to.
    const auto report = BusinessReport::build(*store, Time::local(2026, 3, 1), Time::local(2026, 4, 1));
    paper("Business report", service.buildForScreen([report](const Issuer& issuer) {
        return buildBusinessReportPdf(report, issuer);
    }));
    paper("Purchase order", service.buildForScreen([order = store->orders.front()](const Issuer& issuer) {
        return buildPurchaseOrder(*order, issuer);
    }));
    paper("Verification report", service.buildForScreen([phone = phoneReport()](const Issuer& issuer) {
        return buildVerificationReport(phone, "Anna", issuer);
    }));
}
