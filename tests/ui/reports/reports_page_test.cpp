#include "data/demo_data.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/documents/reports.h"
#include "ui/reports/reports_page.h"
#include "ui/shop/open.h"

#include <QFile>
#include <QFileInfo>

namespace {

class ReportsPageTest : public ScreenTest {
protected:
    ReportsPageTest() {
        otherReports = &service;
        deliverFiles = [this](QStringList paths) -> Task<> {
            delivered = paths;
            co_return;
        };
    }
    ~ReportsPageTest() override { otherReports = nullptr; }

    Ref<Job> bill(double price) {
        const Ref<Customer> owner = shop.addCustomer("Ida Holm");
        const Ref<Job> job =
            shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken");
        shop->addLine(job, {.description = "Labour", .qty = 1, .unitPrice = price, .isPart = false});
        shop->issueInvoice(job);
        return job;
    }

    ReportService service{*shop, systemPrintService()};
    QStringList delivered;
};

TEST_F(ReportsPageTest, ShowsAWholeShopToEverybody) {
    loadDemoData(*shop);
    bill(890);
    for (const Ref<Job>& job : shop->jobs)
        if (job->status == JobStatus::ready) shop->setStatus(job, JobStatus::collected);
    User& user = open(view<ReportsPage>());
    for (const char* text : {"VAT summary", "Money received", "Month by month", "Technicians", "Breakdown",
                             "Service reports", "Average health score"})
        EXPECT_TRUE(user.sees(text)) << text;
    EXPECT_FALSE(user.sees("Ask about your shop")) << "without a key there is nobody to ask";
    user.screenshot("reports");
    expectEveryoneCanUse(*window);
    resize({1208, 3000}); // the whole page at once
    user.screenshot("whole");
    for (const QSize size : {QSize(900, 700), QSize(700, 560)}) {
        resize(size);
        user.screenshot(QString("reports-%1").arg(size.width()));
        EXPECT_EQ(user.cutTexts(), QStringList()) << size.width();
    }
}

TEST_F(ReportsPageTest, NoHeadlineIsCutInALongLanguage) {
    const Ref<Customer> seller = shop.addCustomer("Ida Holm");
    const Ref<UsedDevice> used =
        shop->buyInDevice(shop.addDevice(seller, DeviceType::phone), "Passport 7", "Cash", seller, 450, 300);
    shop->sellUsedDevice(used, "Card", 450);
    shop.change(seller).credit = 50; // one headline more: five stand beside one another
    L10n::use("ro");
    User& user = open(view<ReportsPage>(), {1060, 800}); // beside the sidebar, in a window of 1300
    user.screenshot("reports-long");
    EXPECT_EQ(user.cutTexts().join(" | ").toStdString(), "");
    L10n::use("en");
}

TEST_F(ReportsPageTest, CountsThePeriodThatIsChosen) {
    bill(1250);
    shop.now = shop.now.plusMonths(1); // April
    bill(500);
    User& user = open(view<ReportsPage>());
    EXPECT_TRUE(user.sees("01.04.2026 – 30.04.2026"));
    EXPECT_TRUE(user.sees("Repairs 500,00 kr. (1 invoice) · counter 0,00 kr. (0 receipts)."));
    user.click("Last month");
    user.waitToSee("Repairs 1.250,00 kr. (1 invoice)");
    user.click("This year");
    user.waitToSee("Repairs 1.750,00 kr. (2 invoices)");

    // The chart tells the net sales of each month, to the mouse and to the keyboard.
    user.click("April 2026: 400,00 kr.");
    user.waitToSee("April 2026");
    user.press(Qt::Key_Left);
    user.press(Qt::Key_Space);
    user.waitToSee("March 2026");

    // Any days, both ends included; whoever leaves the calendar keeps what was there.
    user.click("Custom");
    user.waitToSee("First day");
    user.press(Qt::Key_Escape);
    EXPECT_TRUE(user.sees("01.01.2026 – 31.12.2026"));
    user.click("Custom");
    user.waitToSee("First day");
    user.press(Qt::Key_Return);
    user.waitToSee("Last day");
    user.press(Qt::Key_Return);
    user.waitToSee("01.04.2026 – 05.04.2026");
    user.waitToSee("Repairs 500,00 kr. (1 invoice)");
}

TEST_F(ReportsPageTest, MovesOnWithTheMonth) {
    shop.now = Time::local(2026, 3, 31, 23, 59, 59, 900'000);
    User& user = open(view<ReportsPage>());
    EXPECT_TRUE(user.sees("01.03.2026 – 31.03.2026"));
    shop.now = Time::local(2026, 4, 1, 0, 0, 0, 10'000);
    user.waitToSee("01.04.2026 – 30.04.2026");
}

TEST_F(ReportsPageTest, RemembersViewsOfTheBreakdown) {
    bill(1250);
    User& user = open(view<ReportsPage>());
    user.click("Customer");
    user.click("Count");
    user.waitToSee("Ida Holm");
    user.click("Save view");
    user.waitToSee("Save this view");
    user.type(" Regulars ");
    user.press(Qt::Key_Return);
    user.waitToSee("Regulars");
    ASSERT_EQ(shop->settings.reportViews.size(), 1);
    EXPECT_EQ(shop->settings.reportViews[0].by, "customer");

    user.click("Last month");
    user.click("Supplier");
    user.waitToSee("Nothing in this period.");
    user.click("Regulars");
    user.waitToSee("Ida Holm");
    EXPECT_TRUE(user.sees("01.03.2026 – 31.03.2026"));

    user.click("Remove");
    user.waitToSee("Only the shortcut is removed. The figures stay.");
    user.click("Remove");
    user.waitUntilGone("Regulars");
    EXPECT_TRUE(shop->settings.reportViews.isEmpty());
}

TEST_F(ReportsPageTest, LeavesAsPaperAndSpreadsheet) {
    bill(1250);
    User& user = open(view<ReportsPage>());
    user.click("Spreadsheet");
    user.waitFor([&] { return !delivered.isEmpty(); });
    EXPECT_EQ(QFileInfo(delivered[0]).fileName(), "Business-report_2026-03-01.csv");
    QFile file(delivered[0]);
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    EXPECT_TRUE(file.readAll().contains("1250,00"));
    file.remove();

    user.click("Print / PDF");
    user.waitToSee("Business-report_2026-03-01.pdf");
}

} // namespace
