#include "data/folders.h"
#include "reports/pdf_reader.h"
#include "reports/report_service.h"
#include "support/shop.h"
#include "util/errors.h"
#include "util/files.h"

#include <gtest/gtest.h>

namespace {

struct TestPrinter : PrintService {
    QList<Printer> printers() override { return {{"Front desk", true}}; }
    PrintResult print(const PrintJob& job) override {
        if (job.pdf.isEmpty()) throw ShownError("Out of paper");
        return job.printer.isEmpty() ? PrintResult::waiting : PrintResult::printed;
    }
};

struct Reports : testing::Test {
    TestShop shop;
    ReportService service{*shop, std::make_unique<TestPrinter>()};
    const PrintJob page{.printer = "Front desk", .pdf = "%PDF"};
};

} // namespace

TEST_F(Reports, MakesADocumentFromTheStoredRecords) {
    Job job;
    job.number = "QM-7";
    job.customerId = shop.addCustomer("Mette Holm")->id;
    const PdfReader label(finished(service.build(JobDoc::label, job)));
    EXPECT_TRUE(label.text(0).contains("Mette Holm"));
}

TEST_F(Reports, SavesIntoItsFolderWhateverTheName) {
    const std::pair<QString, QString> names[] = {{"Receipt_QM-1 (2).pdf", "Receipt_QM-1 (2).pdf"},
                                                 {"../../a\\b:c\n.pdf", ".._.._a_b_c_.pdf"},
                                                 {"a?b*c\"d<e>f|g.pdf", "a_b_c_d_e_f_g.pdf"},
                                                 {"..", "__"}};
    for (const auto& [asked, kept] : names) {
        finished(service.saveBytes("first", asked));
        EXPECT_EQ(finished(service.saveBytes("second", asked)), reportsFolder() + "/" + kept);
        EXPECT_EQ(readFile(reportsFolder() + "/" + kept), "second");
    }
}

TEST_F(Reports, RemembersOnlyWhatWasPrinted) {
    EXPECT_THROW(finished(service.print({})), ShownError);
    EXPECT_EQ(finished(service.print({.pdf = "%PDF"})), PrintResult::waiting);
    EXPECT_FALSE(shop->settings.printedOnce);
    EXPECT_EQ(finished(service.print(page)), PrintResult::printed);
    EXPECT_TRUE(shop->settings.printedOnce);
}

TEST_F(Reports, PrintingTheSampleDoesNotCount) {
    shop->settings.demoIds = {shop.addCustomer("Sample")->id};
    finished(service.print(page));
    EXPECT_FALSE(shop->settings.printedOnce);
    shop->jobs.push_back(std::make_shared<Job>());
    finished(service.print(page));
    EXPECT_TRUE(shop->settings.printedOnce);
}
