#include "data/folders.h"
#include "models/format.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/documents/reports.h"
#include "ui/job/lines_card.h"
#include "ui/job/money_tab.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"
#include "ui/shop/open.h"

namespace {

struct JobMoney : ScreenTest {
    JobMoney() {
        otherReports = &service;
        const auto customer = shop.addCustomer("Café Solsikken");
        const auto device = shop.addDevice(customer, DeviceType::phone);
        id = shop->createJob(customer->id, device->id, "Broken glass")->id;
    }
    ~JobMoney() override { otherReports = nullptr; }
    Ref<Job> job() const { return shop->job(id); }
    void addLine(const LineItem& line) { shop->addLine(job(), line); }
    double due() const { return job()->balance(shop->settings); }

    User& openLines() { return open(scroll(column({linesCard(id)}).padding(20)), {760, 900}); }
    User& openMoney(QSize size = {1440, 900}) { return open(moneyTab(id), size); }

    ReportService service{*shop, systemPrintService()};
    QString id;
};

} // namespace

TEST_F(JobMoney, PartsComeFromThePriceListAndGoBackIntoStock) {
    const auto screen = shop.addPart("OLED screen", 950, 1);
    openLines();
    user->waitToSee("No parts or labour yet.");
    expectEveryoneCanUse(*window);
    for (int i = 0; i < 2; ++i) {
        user->click("Add");
        user->click("From price list");
        user->click("OLED screen");
        user->waitUntilGone("Add from price list");
    }
    user->waitToSee("OLED screen is now below zero in stock. Check the price list.");
    EXPECT_EQ(job()->lineItems.size(), 2);
    EXPECT_EQ(shop->item(screen->id)->stock, -1);

    user->doubleClickSlowly("Remove");
    user->waitToSee("Removed OLED screen");
    EXPECT_EQ(shop->item(screen->id)->stock, 0);
    user->click("Undo");
    user->waitFor([&] { return job()->lineItems.size() == 2; });
    EXPECT_EQ(shop->item(screen->id)->stock, -1);
}

TEST_F(JobMoney, ALineKeepsWhatNobodyTypedOver) {
    addLine({.description = "Labour", .qty = 0.125, .unitPrice = 520, .isPart = false});
    openLines();
    user->click("Labour");
    user->waitToSee("Edit line");
    expectEveryoneCanUse(*window);
    user->fill("Unit price incl. VAT (DKK)", "abc");
    user->click("Save");
    user->waitToSee("Type a number");
    user->fill("Unit price incl. VAT (DKK)", "600");
    user->click("Save");
    user->waitFor([&] { return job()->lineItems[0].unitPrice == 600; });
    EXPECT_EQ(job()->lineItems[0].qty, 0.125);
}

TEST_F(JobMoney, ALineThatWasInvoicedMeanwhileStaysAsItIs) {
    addLine({.description = "Labour", .qty = 1, .unitPrice = 520, .isPart = false});
    openLines();
    user->click("Labour");
    user->fill("Unit price incl. VAT (DKK)", "1");
    shop->issueInvoice(job()); // on another computer
    user->click("Save");
    user->waitToSee("The lines of this job can't be changed any more.");
    EXPECT_EQ(job()->lineItems[0].unitPrice, 520);
    EXPECT_FALSE(user->find("Remove"));
}

TEST_F(JobMoney, ALineRemovedElsewhereComesBackOnlyOnce) {
    const auto part = shop.addPart("Battery", 249, 5);
    shop->addItemToJob(job(), part);
    openLines();
    user->waitToSee("Battery");
    // The row still stands there when the other computer's change arrives.
    shop.change(job()).lineItems.clear();
    user->click("Remove");
    EXPECT_FALSE(user->sees("Undo"));
    EXPECT_EQ(shop->item(part->id)->stock, 4);
}

TEST_F(JobMoney, ALowerPriceNeedsTheRightAndTheRestIsKept) {
    const auto part = shop.addPart("Battery", 249, 5);
    shop->addItemToJob(job(), part);
    shop->settings.staffLock = true;
    shop->settings.staff["Anna"] = {.pinHash = "x", .owner = true};
    shop->settings.staff["Bo"] = {.pinHash = "x"};
    shop->signedIn = "Bo";
    openLines();
    user->click("Battery");
    user->fill("Unit price incl. VAT (DKK)", "100");
    user->fill("Quantity", "3");
    EXPECT_FALSE(user->sees("Unit cost")); // only with the right to see margins
    user->click("Save");
    user->waitToSee("This needs the permission \"Give discounts below the price list\". Ask the owner.");
    EXPECT_EQ(job()->lineItems[0].unitPrice, 249);
    EXPECT_EQ(job()->lineItems[0].qty, 3);
    EXPECT_EQ(shop->item(part->id)->stock, 2);
}

TEST_F(JobMoney, TheJobsOwnTaxAndWarrantyAreWrittenWhileTyping) {
    addLine({.description = "Labour", .qty = 1, .unitPrice = 100, .isPart = false});
    openLines();
    user->click("Job settings");
    user->fill("VAT %", "");
    EXPECT_EQ(job()->taxRate, 0);
    user->fill("VAT %", "x");
    user->waitToSee("Type a number");
    EXPECT_EQ(job()->taxRate, 0);
    user->fill("Warranty (days)", "365");
    EXPECT_EQ(job()->warrantyDays, 365);
    user->click("Prices include VAT");
    EXPECT_EQ(job()->pricesIncludeTax, false);
}

TEST_F(JobMoney, FromTheQuoteToTheLastPayment) {
    addLine({.description = "Screen", .qty = 1, .unitPrice = 1348.75});
    openMoney();
    user->waitToSee("Send the quote and wait for approval before starting the repair.");
    expectEveryoneCanUse(*window);
    user->doubleClickSlowly("Mark as sent");
    user->click("Customer said yes");
    user->waitToSee("Approved by the customer.");
    user->click("Issue invoice");
    user->press(Qt::Key_Return);
    user->waitToSee(*job()->invoiceNumber);

    user->click("Record payment");
    expectEveryoneCanUse(*window);
    EXPECT_EQ(user->valueOf("Amount (DKK)"), "1.348,75");
    user->click("Save");
    user->waitToSee("Choose how the customer paid.");
    user->fill("Amount (DKK)", "600");
    user->click("Card");
    user->click("Save");
    user->waitToSee("Part paid");
    user->click("Record payment");
    user->click("Cash");
    user->click("Save");
    user->waitFor([&] { return job()->payments.size() == 2; });
    EXPECT_NEAR(due(), 0, 0.004);
    user->waitToSee("Paid");
}

TEST_F(JobMoney, APaymentNeverVanishes) {
    addLine({.description = "Screen", .qty = 1, .unitPrice = 100});
    openMoney();
    user->click("Record payment");
    user->click("Card");
    shop->deleteJob(job());
    user->click("Save");
    user->waitToSee("This job was deleted meanwhile. Nothing was recorded.");
}

TEST_F(JobMoney, AJobOnACombinedInvoicePaysThatOne) {
    addLine({.description = "Screen", .qty = 1, .unitPrice = 100});
    const auto other = shop->createJob(job()->customerId, job()->deviceId, "Battery");
    shop->addLine(other, {.description = "Battery", .qty = 1, .unitPrice = 50});
    shop->issueCombinedInvoice(job()->customerId, {job(), shop->job(other->id)});
    openMoney();
    user->waitToSee("Preview / print");
    EXPECT_FALSE(user->sees("Issue invoice"));
    user->click("Record payment");
    EXPECT_EQ(user->valueOf("Amount (DKK)"), "150,00");
    user->click("Card");
    user->click("Save");
    user->waitFor([&] { return !job()->payments.isEmpty(); });
    EXPECT_EQ(shop->job(other->id)->payments[0].amount, 50);
}

TEST_F(JobMoney, TheBindingQuoteAsksForWhatIsMissingAndIsThenRecorded) {
    shop->settings.businessName = "Fix", shop->settings.address = "Gade 1", shop->settings.city = "Aarhus";
    shop->settings.phone = "12345678", shop->settings.email = "a@b.dk";
    shop.change(shop->device(job()->deviceId)).model = "iPhone 13";
    addLine({.description = "Screen", .qty = 1, .unitPrice = 100});
    openMoney();
    user->click("Give as 30-day quote");
    user->waitToSee("The EU form needs a few more details before it can be given.");
    EXPECT_FALSE(job()->formIssuedAt);
    user->fill("Days to complete", "3");
    user->click("Give the 30-day quote");
    user->waitFor([&] { return job()->formIssuedAt.has_value(); });
    EXPECT_EQ(job()->formDays, 3);
    EXPECT_TRUE(job()->quoteSentAt);
    EXPECT_EQ(job()->status, JobStatus::awaitingApproval);
}

TEST_F(JobMoney, ACancelledJobGetsNoInvoice) {
    addLine({.description = "Screen", .qty = 1, .unitPrice = 100});
    shop->setStatus(job(), JobStatus::cancelled);
    openMoney();
    user->waitToSee("A cancelled job gets no invoice.");
    EXPECT_FALSE(user->find("Issue invoice"));
    for (const char* gone : {"DUE", "Mark as sent", "Customer said yes", "Give as 30-day quote"})
        EXPECT_FALSE(user->sees(gone)) << gone;

    shop->addPayment(job(), {.amount = 40, .method = "Card"});
    user->click("Give back " + fmtMoney(40));
    user->waitToSee(fmtMoney(40) + " to give back");
    shop->giveBack(job(), "Card"); // at another counter
    user->waitUntilGone(fmtMoney(40) + " to give back");
    user->waitToSee("Refunded by Card");
    EXPECT_EQ(job()->payments.size(), 2);
}

TEST_F(JobMoney, HundredsOfLinesAndLongTextsStillFit) {
    for (int i = 0; i < 300; ++i)
        addLine({.description = "A very long description of a spare part that goes on " + QString::number(i),
                 .qty = 1.5,
                 .unitPrice = 12345.67,
                 .unitCost = 20000});
    openLines();
    user->waitToSee("Parts and labour");
    user->screenshot("lines-many");
    user->turnWheel("Parts and labour", 100000);
    user->waitToSee("Job settings");
    user->screenshot("lines-end");
    openMoney({800, 600});
    user->screenshot("money-narrow");
}

TEST_F(JobMoney, PapersAreSavedAndWhatAnEInvoiceLacksIsTold) {
    addLine({.description = "Screen", .qty = 1, .unitPrice = 100});
    shop.change(shop->customer(job()->customerId)).kind = CustomerKind::business;
    shop->issueInvoice(job());
    openMoney();
    user->click("Invoice: Save");
    user->waitToSee("Show");
    EXPECT_TRUE(QFile::exists(reportsFolder() + "/" + fileNameOf(JobDoc::invoice, *job())));
    user->click("More documents");
    user->click("E-invoice (OIOUBL)");
    user->waitToSee("Add your 8-digit CVR number in Settings.");
}
