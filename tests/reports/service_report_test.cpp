/*
 * Builds the service report of a repaired device as a PDF and reads its text back. Repaired holds
 * the issuer and the records, check() adds one result to the job, and made() renders what the
 * records hold at that moment, so they must be filled in before it is called. The tests look at
 * the order of the sections, at what must stay off the customer's paper, and at how long lists of
 * checks break over pages.
 */
#include "reports/job_doc.h"
#include "reports/pdf_reader.h"

#include <gtest/gtest.h>

namespace {

struct Repaired {
    Repaired() {
        issuer.settings.businessName = "Harbour Repairs";
        issuer.settings.language = "en";
        records.job.number = "J-1";
        // Blanks only, which must count as no name: the signature line says "Technician", but
        // "Technician:" may not appear.
        records.job.technician = "  ";
        records.customer = Customer{.name = "Łukasz Żółć", .phone = "12 34", .address = "Quay 1"};
    }
    void check(const QString& category, const QString& label, CheckStatus status, int weight = 2) {
        records.job.checks << CheckResult{
            .category = category, .label = label, .status = status, .weight = weight};
    }
    PdfReader made() const { return PdfReader(build(JobDoc::report, records, issuer)); }

    Issuer issuer;
    JobRecords records;
};

// Other text may stand between the parts. The function returns nothing because ASSERT needs that;
// it stops at the first part not found, since an index of -1 would spoil the next search.
void expectInOrder(const QString& text, const QStringList& expected) {
    qsizetype at = 0;
    for (const QString& part : expected) {
        at = text.indexOf(part, at);
        ASSERT_GE(at, 0) << part.toStdString() << " in " << text.toStdString();
    }
}

} // namespace

TEST(ServiceReport, TellsWhatWasFoundAndDone) {
    Repaired made;
    Job& job = made.records.job;
    made.check("Display", "Touch", CheckStatus::pass);
    // Added after the passed check but expected before it: what failed comes first.
    made.check("Audio", "Speaker", CheckStatus::fail, 5);
    job.findings = "Cracked";
    job.steps = {{.label = "Open", .done = true}, {.label = "Close"}};
    job.lineItems = {{.description = "Screen", .serial = "SECRET-1", .qty = 1.5, .unitPrice = 100}};
    // Of the three notes only the last may be printed; one is internal, one written by the system.
    job.notes = {{.text = "For us", .internal = true},
                 {.text = "By itself", .internal = false, .system = true},
                 {.text = "For you", .internal = false}};
    // Printed among the findings as "- Bent pin", without the blanks around it.
    job.boardNotes = {{.text = " "}, {.text = " Bent pin "}};

    const PdfReader pdf = made.made();
    QString text;
    // Joined over the pages, so that the order holds wherever a page ends.
    for (int page = 0; page < pdf.pageCount(); ++page) text += pdf.text(page);
    expectInOrder(
        text, {"SERVICE REPORT", "Łukasz Żółć", "12 34",   "Quay 1",  "DEVICE HEALTH", "1 passed",
               "capped at 40",   "CHECKS",      "Speaker", "Touch",   "FINDINGS",      "Cracked",
               "- Bent pin",     "DONE",        "Open",    "OPEN",    "Close",         "PARTS",
               "Type",           "Screen",      "Part",    "For you", "WARRANTY",      "Customer signature",
               "Technician"});
    for (const char* hidden : {"SECRET-1", "For us", "By itself", "Technician:"})
        EXPECT_FALSE(text.contains(hidden)) << hidden;
}

TEST(ServiceReport, ChecksRunOnUnderTheirHeadByWholeCategories) {
    Repaired made;
    // 20 categories of 6 checks make 120 rows. Two digits in each name keep "Part 1" from being
    // found in "Part 10".
    for (int i = 0; i < 20; ++i)
        for (int j = 0; j < 6; ++j)
            made.check(QStringLiteral("Part %1").arg(i, 2, 10, QChar('0')), QString::number(j),
                       CheckStatus::pass);
    const PdfReader pdf = made.made();
    // With fewer pages there would be too few breaks to prove anything.
    ASSERT_GT(pdf.pageCount(), 3);
    int all = 0;
    for (int page = 0; page < pdf.pageCount(); ++page) {
        const QString text = pdf.text(page);
        int onPage = 0;
        for (int i = 0; i < 20; ++i) {
            const auto count = text.count(QStringLiteral("Part %1").arg(i, 2, 10, QChar('0')));
            // Each row names its category, so a count that 6 doesn't divide means a category was
            // torn apart by a page break.
            EXPECT_EQ(count % 6, 0) << i << " on page " << page;
            onPage += int(count);
        }
        // The table's head stands on the pages with checks and on no others.
        EXPECT_EQ(text.contains("Category"), onPage > 0) << page;
        all += onPage;
    }
    EXPECT_EQ(all, 120);
}

TEST(ServiceReport, LosesNoneOfACategoryHigherThanAPage) {
    Repaired made;
    // A hundred rows of one category can't be kept together, so this one has to break. The full
    // stop ends the number, so that no label is found inside another.
    for (int i = 100; i < 200; ++i) made.check("Own", QStringLiteral("check-%1.").arg(i), CheckStatus::info);
    const PdfReader pdf = made.made();
    QString all;
    for (int page = 0; page < pdf.pageCount(); ++page) all += pdf.text(page);
    // Exactly once: neither lost at a page break nor repeated after it.
    for (int i = 100; i < 200; ++i) EXPECT_EQ(all.count(QStringLiteral("check-%1.").arg(i)), 1) << i;
}
