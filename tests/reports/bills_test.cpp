/*
 * Builds the printed papers of the shop as PDF, reads their text, places and codes back and checks
 * them: invoices, quotes, combined invoices, credit notes, sale receipts and the day report. The
 * fixture holds an issuer and the records of one job, which each test changes before it builds a
 * paper. Invoices and quotes go through build; the other papers are made inside
 * inDocumentLanguage, apart from the one the report service builds. Many tests walk through a
 * range of line counts, because page breaks go wrong at just a few of them.
 */
#include "data/job_invoice.h"
#include "reports/combined_invoice.h"
#include "reports/credit_note_paper.h"
#include "reports/day_report.h"
#include "reports/document_language.h"
#include "reports/job_doc.h"
#include "reports/pdf_reader.h"
#include "reports/report_service.h"
#include "reports/sale_receipt.h"
#include "support/shop.h"

#include <gtest/gtest.h>

namespace {

// The numbers are chosen to be easy to follow: six lines of 100 with tax included make 600, of
// which 480 is net and 120 is tax at 25%. The language is English, yet amounts are expected with a
// decimal comma.
struct Bills : testing::Test {
    Bills() {
        AppSettings& shop = issuer.settings;
        shop.businessName = "Harbour Repairs";
        shop.language = "en";
        shop.currency = "EUR";
        shop.iban = "DE89370400440532013000";
        shop.reviewUrl = "https://review.example/harbour";
        // The parts in braces are filled in for each invoice with the amount still due and a
        // reference.
        shop.paymentLink = "https://pay.example/?a={amount}&i={invoice}";
        records.customer = Customer{.name = "Łukasz Żółć"};
        Job& job = records.job;
        job.number = "J-7";
        job.invoiceNumber = "INV-9";
        job.invoiceDate = Time::local(2026, 3, 5, 12, 0);
        job.taxRate = 25;
        job.pricesIncludeTax = true;
        setLines(6, 1, 100);
    }

    // Replaces all lines. The dot after the number keeps a search for "line-1." from also finding
    // "line-10.".
    void setLines(int count, double qty, double price) {
        records.job.lineItems.clear();
        for (int i = 0; i < count; ++i)
            records.job.lineItems.push_back(
                {.description = QStringLiteral("line-%1.").arg(i), .qty = qty, .unitPrice = price});
    }

    PdfReader invoice() const { return PdfReader(build(JobDoc::invoice, records, issuer)); }
    // For papers that build doesn't cover. The making has to happen inside the call, while the
    // document language is in force, which is why a function is passed and not finished bytes.
    template <class Make> PdfReader made(Make make) const {
        return PdfReader(inDocumentLanguage(issuer.settings, nullptr, make));
    }

    Issuer issuer;
    JobRecords records;
};

} // namespace

TEST_F(Bills, AnOrdinaryInvoiceFitsOnOnePage) {
    // The 0.25 of rounding counts as paid as well: 99.75 + 0.25 = 100, which leaves 500 due.
    records.job.payments = {
        {.at = Time::local(2026, 3, 3), .amount = 99.75, .method = "Cash", .rounding = 0.25}};
    const PdfReader pdf = invoice();
    EXPECT_EQ(pdf.pageCount(), 1);
    const QString text = pdf.text(0);
    qsizetype at = 0;
    // Each search starts where the last one matched, so the list also fixes the order on the page.
    // The payment link writes 500.00 with a point, as a machine reads it, while the page prints
    // 500,00. The date 14 days after the invoice date is the day it is due.
    for (const char* expected :
         {"Łukasz Żółć", "INV-9", "19.03.2026", "480,00", "120,00", "600,00", "PAYMENTS RECEIVED", "Cash",
          "99,75", "Rounding", "0,25", "Amount due by 19.03.2026", "500,00", "DE89 3704",
          "a=500.00&i=Invoice%20INV-9", "Scan in your banking app", "Warranty: 90 days", "Leave us"}) {
        at = text.indexOf(expected, at);
        ASSERT_GE(at, 0) << expected << " in " << text.toStdString();
    }
}

TEST_F(Bills, SumsAndPaymentsStandUnderTheAmounts) {
    setLines(1, 3, 200);
    records.job.payments = {{.at = Time::local(2026, 3, 3), .amount = 250, .method = "Cash"}};
    const PdfReader pdf = invoice();
    // 3 × 200 gives a line total of 600, whose right edge is the measure for the sums and the
    // payment below it.
    const double amounts = pdf.placeOf(0, "600,00").right();
    for (const char* sum : {"480,00", "120,00", "250,00"})
        EXPECT_NEAR(pdf.placeOf(0, sum).right(), amounts, 1) << sum;
}

// An Arabic name turns only itself round, not the whole line.
TEST_F(Bills, TheFooterKeepsItsOrder) {
    AppSettings& shop = issuer.settings;
    shop.businessName = "ورشة الميناء";
    shop.phone = "555-0117", shop.email = "hi@harbour.example", shop.website = "www.harbour.example";
    // Joining all white space to single spaces keeps a line break in the footer from hiding the
    // text.
    const QString text = invoice().text(0).simplified();
    EXPECT_TRUE(text.contains("555-0117 · hi@harbour.example · www.harbour.example")) << text.toStdString();
}

TEST_F(Bills, NamesStandInThePdfAsTheyWereTyped) {
    // The three names need different fonts, and the Arabic one also joins its letters and runs
    // from right to left. Text copied or searched in the PDF must still give the characters that
    // were typed.
    for (const char* name : {"Ștefan", "王伟", "محمد"}) {
        records.customer->name = name;
        EXPECT_TRUE(invoice().text(0).contains(name)) << invoice().text(0).toStdString();
    }
}

TEST_F(Bills, ALongInvoiceLosesNoLineAndNoPageIsWithoutItsNumber) {
    // From 16 to 30 the end of the table moves line by line across the foot of the page, so that
    // the sums meet the break at different places; 120 lines need many pages.
    for (const int lines : {16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 120}) {
        setLines(lines, 1, 10);
        const PdfReader pdf = invoice();
        QString all;
        for (int page = 0; page < pdf.pageCount(); ++page) {
            const QString text = pdf.text(page);
            EXPECT_TRUE(text.contains("INV-9"));
            EXPECT_TRUE(text.contains(QStringLiteral("Page %1 of %2").arg(page + 1).arg(pdf.pageCount())));
            // Sums may move to a new page only if at least one line of the table goes with them.
            if (text.contains("Total")) EXPECT_TRUE(text.contains("line-")) << lines;
            all += text;
        }
        // Exactly once: a line lost at a page break would count 0 and one repeated there would
        // count 2.
        for (int i = 0; i < lines; ++i) EXPECT_EQ(all.count(QStringLiteral("line-%1.").arg(i)), 1) << i;
    }
}

// 1.5 × 33.33 is half a cent more than can be printed.
TEST_F(Bills, WhatIsPrintedAddsUp) {
    records.job.pricesIncludeTax = false;
    // Each line is 49.995 and prints as 50,00, but both together are 99.99. The row with -0,01
    // closes the gap between 100,00 and 99,99. Tax is 24.9975, printed as 25,00, and the total is
    // 124,99.
    setLines(2, 1.5, 33.33);
    const QString text = invoice().text(0);
    qsizetype at = 0;
    for (const char* expected : {"50,00", "50,00", "Rounding", "-0,01", "99,99", "25,00", "124,99"}) {
        at = text.indexOf(expected, at);
        // Moving on by one character makes the second "50,00" match the second line and not the
        // first one again.
        ASSERT_GE(at++, 0) << expected << " in " << text.toStdString();
    }
}

TEST_F(Bills, WhatWasCreditedAndGivenBackLeadsToTheAmountDue) {
    records.job.payments = {{.amount = 400, .method = "Card"}};
    // The sum runs 600 - 400 - 200 + 50 + 30 = 80, since money given back or kept as credit no
    // longer pays for this invoice. The second note belongs to an earlier invoice: its 600 must
    // not lower this one and its number must not appear, but the 30 moved to credit came out of
    // the payments of this job and count.
    records.job.creditNotes = {{.number = "CN-1",
                                .originalNumber = "INV-9",
                                .lines = {{.qty = 1, .unitPrice = 200}},
                                .taxRate = 25,
                                .refundMethod = "Card",
                                .refundAmount = 50},
                               {.number = "CN-0",
                                .originalNumber = "INV-8",
                                .lines = {{.qty = 1, .unitPrice = 600}},
                                .taxRate = 25,
                                .movedToCredit = 30}};
    const QString text = invoice().text(0);
    qsizetype at = 0;
    for (const char* expected : {"600,00", "Card", "400,00", "Credit note CN-1", "200,00", "Refunded by Card",
                                 "-50,00", "Kept as credit", "-30,00", "Amount due", "80,00"}) {
        at = text.indexOf(expected, at);
        ASSERT_GE(at++, 0) << expected << " in " << text.toStdString();
    }
    EXPECT_FALSE(text.contains("CN-0"));
}

TEST_F(Bills, TheInvitationNeverHasAPageForItself) {
    // The invitation to leave a review comes after the warranty. If the last page holds the
    // warranty text for every length, the invitation can't have gone to a page of its own.
    for (int lines = 1; lines < 40; ++lines) {
        setLines(lines, 1, 10);
        const PdfReader pdf = invoice();
        EXPECT_TRUE(pdf.text(pdf.pageCount() - 1).contains("WARRANTY")) << lines;
    }
}

TEST_F(Bills, ADraftAsksForNoMoneyAndAPaidInvoiceNeither) {
    // 100 more than the invoice was paid. The paper says it is paid in full and must not print the
    // surplus as a negative amount due.
    records.job.payments = {{.amount = 700}};
    const QString paid = invoice().text(0);
    EXPECT_TRUE(paid.contains("Paid in full. Thank you!") && paid.contains("0,00"));
    EXPECT_FALSE(paid.contains("-100") || paid.contains("HOW TO PAY"));

    records.job.payments.clear();
    // Without an invoice number the paper is a draft. The bank details stay, but the payment link,
    // the code for the banking app and the invitation are left out, and the file is named after
    // the job.
    records.job.invoiceNumber.reset();
    const QString draft = invoice().text(0);
    EXPECT_TRUE(draft.contains("INVOICE (DRAFT)") && draft.contains("DE89 3704"));
    EXPECT_FALSE(draft.contains("pay.example") || draft.contains("banking app") ||
                 draft.contains("Leave us"));
    EXPECT_EQ(fileNameOf(JobDoc::invoice, records.job), "Invoice_J-7.pdf");
}

TEST_F(Bills, ACancelledJobOwesNothingHoweverMuchWasPaid) {
    records.job.status = JobStatus::cancelled;
    // Both cases matter: with nothing paid it must not ask for 600, and with 200 paid it must not
    // claim to be paid in full.
    for (const double amount : {0.0, 200.0}) {
        records.job.payments.clear();
        if (amount > 0) records.job.payments = {{.amount = amount}};
        const QString text = invoice().text(0);
        EXPECT_TRUE(text.contains("Nothing to pay")) << amount;
        EXPECT_FALSE(text.contains("Paid in full") || text.contains("HOW TO PAY")) << amount;
    }
}

TEST_F(Bills, AQuoteIsSignedOnThePageOfItsTerms) {
    // The heading and the place to sign must stay together on the last page, however far the lines
    // push them down.
    for (int lines = 1; lines < 30; ++lines) {
        setLines(lines, 1, 10);
        const PdfReader pdf(build(JobDoc::quote, records, issuer));
        const QString last = pdf.text(pdf.pageCount() - 1);
        EXPECT_TRUE(last.contains("APPROVAL") && last.contains("Customer approval")) << lines;
    }
    // A count of 0 clears the table, and the quote then says so in words instead of showing an
    // empty one.
    setLines(0, 0, 0);
    EXPECT_TRUE(
        PdfReader(build(JobDoc::quote, records, issuer)).text(0).contains("No parts or labour added yet."));
}

TEST_F(Bills, ACombinedInvoiceHasOneTaxForEachRate) {
    JobRecords other = records;
    other.job.number = "J-8";
    other.job.taxRate = 12.5;
    // The bill copies the records, so changing other further down doesn't reach it. Two jobs at
    // 25% share one tax row and the third has its own, which makes two rows for three jobs, and
    // the total is 3 × 600 = 1.800.
    const CombinedBill bill{{.number = "INV-9"}, records.customer, {records, other, records}};
    const QString text = made([&] { return buildCombinedInvoice(bill, issuer); }).text(0);
    // The line break in front counts only rows that begin with the tax.
    EXPECT_EQ(text.count("\nVAT 25%") + text.count("\nVAT 12,5%"), 2) << text.toStdString();
    EXPECT_LT(text.indexOf("\nVAT 25%"), text.indexOf("\nVAT 12,5%"));
    EXPECT_TRUE(text.contains("1.800,00"));

    // Without a job that is still billed here, nothing was paid.
    other.job.invoiceNumber.reset();
    const CombinedBill left{{.number = "INV-9"}, records.customer, {other}};
    EXPECT_TRUE(made([&] { return buildCombinedInvoice(left, issuer); }).text(0).contains("Amount due by"));
}

TEST_F(Bills, AJobOnACombinedInvoiceHasNoOther) {
    TestShop shop;
    ReportService service{*shop, nullptr};
    const auto job = std::make_shared<Job>(records.job), other = std::make_shared<Job>(records.job);
    job->customerId = other->customerId = shop.addCustomer("Mette Holm")->id;
    // Both jobs were copied from the same record and would share its id. Without a new one,
    // looking up a job in the shop couldn't tell them apart.
    other->id = newId();
    other->number = "J-8";
    // The invoice numbers are cleared first, so that both jobs are still to be billed when the
    // combined invoice is issued.
    job->invoiceNumber.reset(), other->invoiceNumber.reset();
    shop->jobs = {job, other};
    const auto invoice = shop->issueCombinedInvoice(job->customerId, shop->jobs);
    const auto isCombined = [&] {
        // The invoice of the first job was asked for, so finding the number of the second in it
        // shows that the combined paper was built.
        return PdfReader(finished(service.build(JobDoc::invoice, *shop->job(job->id))))
            .text(0)
            .contains("J-8");
    };
    EXPECT_TRUE(isCombined());
    Job left = *shop->job(job->id);
    // Changed on a copy, so the shop keeps its own. With another invoice number the job no longer
    // belongs to the combined invoice.
    left.invoiceNumber = "INV-later";
    EXPECT_EQ(combinedInvoiceOf(*shop, left), nullptr);
}

TEST_F(Bills, OnA4NoSumStandsWithoutALine) {
    issuer.settings.receiptFormat = ReceiptFormat::a4;
    // The counts from 14 to 24 bring the sums of the three papers to the foot of an A4 page and
    // past it, line by line.
    for (int count = 14; count < 25; ++count) {
        setLines(count, 1, 10);
        CreditNote note{.number = "CN-1", .settlement = Settlement::refund, .refundAmount = 20};
        for (const LineItem& line : records.job.lineItems)
            note.lines.push_back({.description = line.description, .qty = 1, .unitPrice = 10});
        JobRecords first = records;
        // The first job of the combined invoice is cut to three lines, so that paper has three
        // lines more than the others and a second job to place.
        first.job.lineItems.resize(3);
        const Sale sale{.number = "R-1", .lines = records.job.lineItems, .method = "Cash"};
        for (const PdfReader& pdf :
             {made([&] {
                  return buildCreditNote({note, {}, "J-7"}, issuer);
              }),
              made([&] { return buildSaleReceipt(sale, {}, issuer); }), made([&] {
                  return buildCombinedInvoice({{.number = "INV-9"}, {}, {first, records}}, issuer);
              })})
            for (int page = 0; page < pdf.pageCount(); ++page)
                if (const QString text = pdf.text(page); text.contains("Total") || text.contains("Refunded"))
                    EXPECT_TRUE(text.contains("line-")) << count << text.toStdString();
    }
}

TEST_F(Bills, AReceiptIsOneBlackStripAsLongAsItsLines) {
    QImage logo(200, 200, QImage::Format_RGB32);
    // A coloured logo, since a grey or yellow rest of it would show that the receipt isn't black
    // alone.
    logo.fill(QColor("#D0A000"));
    const QTemporaryDir folder;
    logo.save(folder.filePath("logo.png"));
    issuer.media = QDir(folder.path());
    issuer.settings.logoFile = "logo.png";
    issuer.settings.logoAspect = 1;
    for (const ReceiptFormat format : {ReceiptFormat::roll80, ReceiptFormat::roll58}) {
        issuer.settings.receiptFormat = format;
        double shorter = 0;
        // The short receipt has to come first, because its height is what the long one is measured
        // against.
        for (const int lines : {1, 80}) {
            setLines(lines, 2, 10);
            const Sale sale{.number = "R-1", .lines = records.job.lineItems, .method = "Cash", .taxRate = 25};
            const QByteArray bytes = inDocumentLanguage(
                issuer.settings, nullptr, [&] { return buildSaleReceipt(sale, records.customer, issuer); });
            const PdfReader pdf(bytes);
            EXPECT_EQ(pdf.pageCount(), 1);
            // The width is in points: 80 mm × 72 / 25.4 = 226.77. The smaller roll gives 161.57,
            // which is 57 mm.
            EXPECT_NEAR(pdf.size(0).width(), format == ReceiptFormat::roll80 ? 226.77 : 161.57, 0.01);
            EXPECT_EQ(pdf.text(0).count("line-"), lines);
            EXPECT_TRUE(pdf.text(0).contains("Thank you!"));
            EXPECT_EQ(pdf.code(0, 203), "QRCode https://review.example/harbour");
            EXPECT_TRUE(pdf.isBlackAlone());
            // The paper grows with its lines: 80 lines must be more than 79 × 20 = 1580 points
            // longer than one. For the first receipt the condition just asks for some height.
            EXPECT_GT(pdf.size(0).height(), shorter + (lines - 1) * 20);
            shorter = pdf.size(0).height();
        }
    }
}

TEST_F(Bills, ARoundedReceiptAddsUp) {
    // 1.5 × 877.95 = 1316.925, and 0.075 more makes 1317. Rounded one by one they would print as
    // 1.316,93 and 0,08, a cent too much, so the rounding is shown as the difference, 0,07.
    const Sale sale{.lines = {{.qty = 1.5, .unitPrice = 877.95}}, .taxRate = 25, .rounding = 0.075};
    const QString text = made([&] { return buildSaleReceipt(sale, {}, issuer); }).text(0).simplified();
    EXPECT_TRUE(text.contains("Total 1.316,93") && text.contains("Rounding 0,07") &&
                text.contains("To pay 1.317,00"))
        << text.toStdString();
}

TEST_F(Bills, ACreditNoteNamesWhatItTakesBack) {
    struct Case {
        const char* country;
        bool storno, ofJob;
        const char *title, *line, *amount;
    };
    // An invoice with negative amounts needs all three: the storno mark, a job behind the note and
    // the country written RO in capitals. The second case has no job and speaks of a receipt; the
    // third has the country in small letters, and both become plain credit notes. The space before
    // 250,00 keeps it from matching inside -250,00.
    for (const Case& note :
         {Case{"RO", true, true, "INVOICE", "Storno la factura INV-9 din 24.02.2026", "-250,00"},
          Case{"RO", true, false, "CREDIT NOTE", "Credits receipt INV-9 of", " 250,00"},
          Case{"ro", true, true, "CREDIT NOTE", "Credits invoice INV-9 of 24.02.2026", " 250,00"}}) {
        issuer.settings.countryCode = note.country;
        CreditNotePaper paper{{.number = "CN-1",
                               .originalNumber = "INV-9",
                               .originalDate = Time::local(2026, 2, 24),
                               .lines = {{.description = "Keyboard", .qty = 2, .unitPrice = 125}},
                               .taxRate = 25,
                               .settlement = Settlement::refund,
                               .refundAmount = 250,
                               .storno = note.storno},
                              records.customer,
                              note.ofJob ? std::optional<QString>("J-7") : std::nullopt};
        const PdfReader pdf = made([&] { return buildCreditNote(paper, issuer); });
        // The space in front lets an amount with a leading space match even at the very start of
        // the text.
        const QString text = " " + pdf.text(0).simplified();
        // The note names no refund method, and the paper then says Other.
        for (const char* expected : {note.title, note.line, note.amount, "Refunded by Other"})
            EXPECT_TRUE(text.contains(expected)) << expected << " in " << text.toStdString();
        // A note for a job is printed on a wide page and one for a sale on a narrow one.
        EXPECT_EQ(pdf.size(0).width() > 500, note.ofJob);

        EXPECT_FALSE(text.contains("Deducted"));
        // The note is worth 2 × 125 = 250. With the full sum given back nothing is deducted; with
        // 100 given back the other 150 goes against what is owed.
        paper.note.refundAmount = 100;
        EXPECT_TRUE(made([&] { return buildCreditNote(paper, issuer); })
                        .text(0)
                        .simplified()
                        .contains("Deducted from the amount owed 150,00"));
    }
}

TEST_F(Bills, ADayReportTellsWhatIsMissing) {
    struct Case {
        std::optional<double> counted;
        const char* expected;
    };
    // 100.004 is less than half a cent over the expected 100, so it must count as no difference
    // and not as "Over 0,00". An empty count isn't the same as 0: it says that nobody counted and
    // reports nothing short.
    for (const Case& day : {Case{100.004, "Difference 0,00"}, Case{101, "Over 1,00"},
                            Case{97.5, "Short 2,50"}, Case{{}, "Cash not counted."}}) {
        const CashUp cashUp{
            .byMethod = {{"Cash", 10}, {"Card", 20}}, .expectedCash = 100, .countedCash = day.counted};
        const QString text = made([&] { return buildDayReport(cashUp, issuer); }).text(0).simplified();
        EXPECT_TRUE(text.contains(day.expected)) << text.toStdString();
        // Card with its 20 stands before Cash with its 10, although they were entered the other
        // way round.
        EXPECT_LT(text.indexOf("Card"), text.indexOf("Cash "));
    }
}
