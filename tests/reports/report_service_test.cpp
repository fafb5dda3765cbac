/*
 * Tests the report service, from stored records to a PDF, a saved file or a printed page, and the
 * choice of paper for a printer. The Reports fixture joins a test shop to a service whose printer
 * is TestPrinter, so the outcome of a print depends only on the job handed in. finished() gives a
 * call's result or throws its error. The last two tests do without the fixture: one asks the
 * system's own print service from several threads, the other feeds paperFor() a table of cases.
 */
#include "data/folders.h"
#include "reports/pdf_reader.h"
#include "reports/printer_papers.h"
#include "reports/report_service.h"
#include "support/shop.h"
#include "util/errors.h"
#include "util/files.h"

#include <QThreadPool>
#include <atomic>
#include <gtest/gtest.h>

namespace {

// Gives the three outcomes a print can have: an error for an empty PDF, waiting when no printer is
// named, printed otherwise. The empty PDF is looked at first, so a job with neither fails.
struct TestPrinter : PrintService {
    QList<Printer> printers() override { return {{"Front desk", true}}; }
    PrintResult print(const PrintJob& job) override {
        if (job.pdf.isEmpty()) throw ShownError("Out of paper");
        return job.printer.isEmpty() ? PrintResult::waiting : PrintResult::printed;
    }
};

struct Reports : testing::Test {
    TestShop shop;
    // Built from the shop, so it must stay declared below it.
    ReportService service{*shop, std::make_unique<TestPrinter>()};
    const PrintJob page{.printer = "Front desk", .pdf = "%PDF"};
};

} // namespace

TEST_F(Reports, MakesADocumentFromTheStoredRecords) {
    Job job;
    job.number = "QM-7";
    // The job carries only the customer's id; the name on the label has to come from the shop's
    // records.
    job.customerId = shop.addCustomer("Mette Holm")->id;
    const PdfReader label(finished(service.build(JobDoc::label, job)));
    EXPECT_TRUE(label.text(0).contains("Mette Holm"));
}

TEST_F(Reports, SavesIntoItsFolderWhateverTheName) {
    // The name asked for and the name kept. Slashes, backslashes, colons, line breaks and the like
    // each become an underscore, while spaces, brackets and single dots stay. A name of two dots
    // would mean the folder above, so its dots are replaced as well.
    const std::pair<QString, QString> names[] = {{"Receipt_QM-1 (2).pdf", "Receipt_QM-1 (2).pdf"},
                                                 {"../../a\\b:c\n.pdf", ".._.._a_b_c_.pdf"},
                                                 {"a?b*c\"d<e>f|g.pdf", "a_b_c_d_e_f_g.pdf"},
                                                 {"..", "__"}};
    for (const auto& [asked, kept] : names) {
        finished(service.saveBytes("first", asked));
        // The same name again gives the same path and overwrites the file; no number is added.
        EXPECT_EQ(finished(service.saveBytes("second", asked)), reportsFolder() + "/" + kept);
        EXPECT_EQ(readFile(reportsFolder() + "/" + kept), "second");
    }
}

TEST_F(Reports, RemembersOnlyWhatWasPrinted) {
    EXPECT_THROW(finished(service.print({})), ShownError);
    EXPECT_EQ(finished(service.print({.pdf = "%PDF"})), PrintResult::waiting);
    // Neither the failed print nor the waiting one may set the mark.
    EXPECT_FALSE(shop->settings.printedOnce);
    EXPECT_EQ(finished(service.print(page)), PrintResult::printed);
    EXPECT_TRUE(shop->settings.printedOnce);
}

TEST_F(Reports, PrintingTheSampleDoesNotCount) {
    // Now the shop holds nothing but its sample customer.
    shop->settings.demoIds = {shop.addCustomer("Sample")->id};
    finished(service.print(page));
    EXPECT_FALSE(shop->settings.printedOnce);
    // One record outside the sample is enough for the next print to count.
    shop->jobs.push_back(std::make_shared<Job>());
    finished(service.print(page));
    EXPECT_TRUE(shop->settings.printedOnce);
}

TEST(PrintService, IsReadyForSeveralPapersAtOnce) {
    // A value that starts with a slash names a local socket. With no server behind it, asking for
    // printers must still end without a ShownError.
    qputenv("CUPS_SERVER", "/nowhere");
    const auto service = systemPrintService();
    QThreadPool threads;
    std::atomic<int> failures = 0;
    for (int i = 0; i < 8; ++i)
        threads.start([&] {
            try {
                service->printers();
            } catch (const ShownError&) {
                ++failures;
            }
        });
    // The tasks use service and failures by reference, so they must be done before the count is
    // read and the locals go.
    threads.waitForDone();
    EXPECT_EQ(failures, 0);
}

TEST(PrinterPapers, EveryPageIsPrintedWhole) {
    // Sizes are in hundredths of a millimetre: 21000 is 210 mm.
    const PrinterPapers::Paper a4{"iso_a4", {21000, 29700}}, letter{"na_letter", {21590, 27940}},
        usualOfRoll{"roll", {8000, 29700}}, turnedLabel{"label", {2900, 6200}};
    const PrinterPapers both{.listed = {letter, a4}, .usual = letter, .nearest = a4},
        bothUsuallyA4{.listed = {letter, a4}, .usual = a4, .nearest = a4},
        onlyLetter{.listed = {letter}, .usual = letter, .nearest = letter},
        roll{.listed = {usualOfRoll},
             .usual = usualOfRoll,
             .smallestCut = {3500, 1800},
             .largestCut = {8100, 317500}},
        labels{.listed = {turnedLabel}, .usual = turnedLabel};
    struct Case {
        const char* what;
        QSizeF millimetres;
        PrinterPapers papers;
        bool shopUsesLetter;
        PaperChoice expected;
    };
    // What is expected is a listed paper by name, a length cut from the roll, or a page fitted to
    // the paper there is; the last case expects none of them. The label of 62 x 29 mm becomes a
    // cut of 6200 x 2900, which lies between the roll's smallest and largest cut, and on the label
    // printer it matches the paper of 2900 x 6200 turned round.
    const Case cases[] = {
        {"A4", {210, 297}, both, false, {.name = "iso_a4"}},
        {"A4 without A4 paper", {210, 297}, onlyLetter, false, {.fitted = true}},
        {"A4 in America", {210, 297}, both, true, {.fitted = true}},
        {"A4 in America, on a printer for A4", {210, 297}, bothUsuallyA4, true, {.name = "iso_a4"}},
        {"a label from a roll", {62, 29}, roll, false, {.cut = {6200, 2900}}},
        {"a long receipt", {80, 693}, roll, true, {.cut = {8000, 69300}}},
        {"a label that lies the other way", {62, 29}, labels, false, {.name = "label"}},
        {"a receipt on a printer for labels", {80, 693}, labels, false, {}},
    };
    for (const Case& c : cases) {
        // The page is given in points, 72 to the inch of 25.4 mm, so 210 mm is about 595.3.
        const PaperChoice chosen =
            paperFor({.paper = c.millimetres * 72 / 25.4, .shopUsesLetter = c.shopUsesLetter}, c.papers);
        EXPECT_EQ(chosen.name, c.expected.name) << c.what;
        EXPECT_EQ(chosen.cut, c.expected.cut) << c.what;
        EXPECT_EQ(chosen.fitted, c.expected.fitted) << c.what;
    }
}
