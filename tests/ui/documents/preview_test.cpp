#include "support/everyone.h"
#include "support/shop.h"
#include "support/user.h"
#include "ui/documents/job_papers.h"
#include "ui/documents/printing.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "util/errors.h"
#include "util/files.h"

#include <gtest/gtest.h>

#include <QFile>

namespace {

struct Paperwork {
    QList<Printer> printers{{"Office", true}, {"Labels"}};
    QString broken; // what the printer says instead of printing
    QList<PrintJob> printed;
};

struct TestPrinting : PrintService {
    explicit TestPrinting(Paperwork& work)
        : work(work) {}
    QList<Printer> printers() override { return work.printers; }
    PrintResult print(const PrintJob& job) override {
        if (!work.broken.isEmpty()) throw ShownError(work.broken);
        work.printed << job;
        return job.printer == "Office" ? PrintResult::printed : PrintResult::waiting;
    }
    Paperwork& work;
};

struct Preview : testing::Test {
    Preview() {
        store = &*shop;
        otherReports = &service;
        const auto customer = shop.addCustomer("Mette Holm");
        job = shop->createJob(customer->id, shop.addDevice(customer, DeviceType::phone)->id, "No sound");
    }
    ~Preview() override {
        otherReports = nullptr;
        store = nullptr;
    }
    TestShop shop;
    Paperwork work;
    ReportService service{*shop, std::make_unique<TestPrinting>(work)};
    Ref<Job> job;
    Window window{text("Jobs")};
    User user{window};
};

} // namespace

TEST_F(Preview, PrintsTheReceiptAndThenTheLabelOfACheckIn) {
    startFlow(printCheckIn(job->id));
    user.waitToSee("Repair receipt");
    user.waitToSee("Office");
    expectEveryoneCanUse(window);
    user.click("More copies");
    user.click("Print");
    user.waitToSee("Device label");
    user.waitToSee("Repair receipt is printed.");

    user.waitToSee("Office");
    user.click("Printer");
    user.click("Labels");
    user.press(QKeySequence::Print);
    user.waitToSee("Device label is waiting at the printer.");
    user.waitToSee("Jobs");
    ASSERT_EQ(work.printed.size(), 2);
    EXPECT_EQ(work.printed[0].copies, 2);
    EXPECT_EQ(work.printed[0].title, "Receipt_" + job->number + ".pdf");
    EXPECT_NEAR(work.printed[0].paper.width(), 595.28, 0.1);

    // Labels go to their own printer from now on.
    EXPECT_EQ(printerFor(formatOf(JobDoc::label, shop->settings), work.printers), "Labels");
    EXPECT_EQ(printerFor(formatOf(JobDoc::intake, shop->settings), work.printers), "Office");
}

TEST_F(Preview, SaysWhenNothingWasPrintedAndOffersTheDocumentAgain) {
    work.broken = "The printer is on fire.";
    startFlow(printJobLabel(job->id));
    user.waitToSee("Office");
    user.click("Print");
    user.waitToSee("Device label was not printed");
    EXPECT_TRUE(user.sees("The printer is on fire."));
    EXPECT_FALSE(shop->settings.printedOnce);
    work.broken.clear();
    user.click("Try again");
    user.waitToSee("Office");
    user.hold(Qt::Key_Return); // since "Try again"
    EXPECT_TRUE(work.printed.isEmpty());
    user.doubleClick("Print");
    user.waitToSee("Device label is printed.");
    EXPECT_EQ(work.printed.size(), 1);
}

TEST_F(Preview, ADocumentThatCannotBeShownInItsFolderIsSavedAllTheSame) {
    const QByteArray before = qgetenv("PATH");
    qputenv("PATH", ""); // without any file manager
    startFlow(shareDocument({.pdf = "%PDF", .fileName = "Quote.pdf", .title = "Quote"}));
    user.click("Show in folder");
    user.waitToSee("The folder could not be opened. Saved to ");
    qputenv("PATH", before);
}

TEST_F(Preview, WithoutAPrinterTheDocumentCanStillBeSaved) {
    work.printers.clear();
    startFlow(previewJobDoc(job->id, JobDoc::intake));
    user.waitToSee("No printer is set up on this computer.");
    user.click("Save");
    user.waitToSee("Show in folder");
    user.press(Qt::Key_Escape);
    user.waitToSee("Jobs");
    EXPECT_TRUE(work.printed.isEmpty());
}
