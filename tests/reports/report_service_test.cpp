#include "reports/report_service.h"
#include "support/wait.h"
#include "util/errors.h"
#include "util/files.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct TestPrinter : PrintService {
    QList<Printer> printers() override { return {{"Front desk", true}}; }
    PrintResult print(const PrintJob& job) override {
        if (job.pdf.isEmpty()) throw ShownError("Out of paper");
        return PrintResult::printed;
    }
};

} // namespace

TEST(ReportService, SavesIntoItsFolderWhateverTheName) {
    const QTemporaryDir documents;
    ReportService service(documents.path(), std::make_unique<TestPrinter>());
    const QString reports = documents.path() + "/Quelmo/Reports/";
    const std::pair<QString, QString> names[] = {{"Receipt_QM-1 (2).pdf", "Receipt_QM-1 (2).pdf"},
                                                 {"../../a\\b:c\n.pdf", ".._.._a_b_c_.pdf"},
                                                 {"..", "__"}};
    for (const auto& [asked, kept] : names) {
        finished(service.saveBytes("first", asked));
        EXPECT_EQ(finished(service.saveBytes("second", asked)), reports + kept);
        EXPECT_EQ(readFile(reports + kept), "second");
    }
}

TEST(ReportService, TellsWhetherADocumentWasPrinted) {
    const QTemporaryDir documents;
    ReportService service(documents.path(), std::make_unique<TestPrinter>());
    EXPECT_EQ(finished(service.print({.pdf = "%PDF"})), PrintResult::printed);
    EXPECT_THROW(finished(service.print({})), ShownError);
}
