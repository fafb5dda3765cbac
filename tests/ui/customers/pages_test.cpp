#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/customers/combined_invoice_dialog.h"
#include "ui/customers/customer_page.h"
#include "ui/customers/device_page.h"
#include "ui/frame/shell.h"
#include "ui/kit/text.h"
#include "ui/shop/open.h"
#include "ui/shop/ui_prefs.h"

using namespace std::chrono_literals;

namespace {

class CustomersTest : public ScreenTest {
protected:
    CustomersTest() { uiPrefs().load(shop.path("")); }
    User& openFrame(PageIndex page) {
        open(view<Shell>());
        openPage(page);
        settle();
        return *user;
    }
    User& openCustomerPage(const Ref<Customer>& customer, QSize size = {1440, 900}) {
        open(text("Frame"), size);
        startFlow(showCustomerPage(customer->id));
        settle();
        return *user;
    }
    Ref<Job> addJob(const Ref<Customer>& customer, const Ref<Device>& device, double price = 0) {
        shop.now = shop.now + 1min;
        const auto job = shop->createJob(customer->id, device->id, "Does not charge");
        if (price) shop->addLine(job, {.description = "Repair", .qty = 1, .unitPrice = price});
        return shop->stored(job);
    }
};

} // namespace

TEST_F(CustomersTest, CustomersAreSearchedNarrowedAndWalked) {
    for (const char* name : {"Clara", "bo", "Anna"}) shop.addCustomer(name);
    Customer& anna = shop.change(shop->customers[2]);
    anna.kind = CustomerKind::business;
    anna.phone = "+45 12 34 56 78";
    anna.notes = "secret";
    User& user = openFrame(customersPage);
    EXPECT_TRUE(user.sees("3 private and business customers"));
    expectEveryoneCanUse(*window);

    user.press(Qt::Key_Down);
    user.press(Qt::Key_Return);
    user.waitToSee("+45 12 34 56 78"); // the first one's page
    user.click("Back");

    user.type("34 56"); // without a click into the search field
    EXPECT_TRUE(user.sees("Anna"));
    EXPECT_FALSE(user.sees("Clara"));
    user.fill("records-search", "secret");
    EXPECT_TRUE(user.sees("No matches"));
    user.click("Clear search");
    user.click("Business");
    EXPECT_FALSE(user.sees("Clara"));
    user.click("All");
    user.click("records-search");
    for (int i = 0; i < 3; ++i) user.press(Qt::Key_Down);
    user.press(Qt::Key_Return);
    user.waitToSee("Customer since");
    EXPECT_TRUE(user.sees("Clara")); // after Anna and bo

    user.click("Back");
    user.scan("records-search", "bo");
    user.press(Qt::Key_Return);
    user.waitToSee("Customer since");
}

TEST_F(CustomersTest, DevicesAreFoundByTheirOwnersAndVersionsButNotByTheNameOfTheirType) {
    const auto mette = shop.addCustomer("Mette");
    shop->upsertDevice({.customerId = mette->id, .brand = "Canon", .model = "R10"});
    shop.now = shop.now + 1min;
    shop->upsertDevice(
        {.type = DeviceType::laptop, .serial = "X1", .os = DeviceOs::linux, .osVersion = "6.1"});
    User& user = openFrame(devicesPage);
    expectEveryoneCanUse(*window);
    const auto finds = [&](const char* typed) {
        user.fill("records-search", typed);
        return QString(user.sees("Canon R10") ? "canon " : "") +
               (user.find("records") && user.sees("Laptop · Linux 6.1 · S/N X1") ? "laptop" : "");
    };
    EXPECT_EQ(finds("METTE"), "canon ");
    EXPECT_EQ(finds("6.1"), "laptop");
    EXPECT_EQ(finds("canon r"), "canon ");
    EXPECT_EQ(finds("laptop"), "");
}

TEST_F(CustomersTest, TheQuestionBeforeDeletingCountsJobsThatOthersBookedForTheirDevices) {
    const auto mette = shop.addCustomer("Mette"), friendOfHers = shop.addCustomer("Bo");
    const auto phone = shop.addDevice(mette, DeviceType::phone);
    addJob(mette, phone), addJob(friendOfHers, phone);
    User& user = openCustomerPage(mette);
    expectEveryoneCanUse(*window);
    user.click("Delete");
    user.waitToSee("This also deletes 1 device and 2 jobs. This cannot be undone.");
    user.click("Cancel");
    EXPECT_EQ(shop->jobs.size(), 2u);

    // What the books need stays.
    shop->issueInvoice(shop->jobs[1]);
    user.waitUntilGone("Delete Mette?");
    user.click("Delete");
    user.click("Anonymise");
    user.waitToSee("Deleted customer");
    EXPECT_EQ(shop->jobs.size(), 2u);
    user.click("Delete");
    user.waitToSee("This customer is already anonymised and stays for the books.");
}

TEST_F(CustomersTest, WhatIsNewGrowsOldWhileAPageIsOpen) {
    const auto mette = shop.addCustomer("Mette");
    const auto phone = shop.addDevice(mette, DeviceType::phone);
    addJob(mette, phone);
    const Time booked = shop.now;
    for (const auto& show : {showCustomerPage, showDevicePage}) {
        shop.now = booked + 59'900ms;
        open(text("Frame"));
        startFlow(show(show == showCustomerPage ? mette->id : phone->id));
        user->waitToSee("just now");
        shop.now = booked + 60'010ms;
        user->waitToSee("1 min ago");
    }
}

TEST_F(CustomersTest, ADeletedCustomerOrDeviceLeavesItsPage) {
    const auto mette = shop.addCustomer("Mette");
    const auto phone = shop.addDevice(mette, DeviceType::phone);
    addJob(mette, phone);
    User& user = openCustomerPage(mette);
    user.click("Phone");
    user.waitToSee("Service history (1)");
    expectEveryoneCanUse(*window);
    user.click("Delete");
    user.waitToSee("This also deletes 1 job for this device. This cannot be undone.");
    user.click("Cancel");
    shop->deleteDevice(phone);
    user.waitToSee("This device was deleted.");
    user.click("Back");
    user.waitToSee("No devices");
    shop->deleteCustomer(mette);
    user.waitToSee("This customer was deleted.");
}

TEST_F(CustomersTest, OneInvoiceCoversTheChosenJobsAndNoneThatWasBilledMeanwhile) {
    const auto school = shop.addCustomer("School");
    const auto tablet = shop.addDevice(school, DeviceType::tablet);
    const auto first = addJob(school, tablet, 100), second = addJob(school, tablet, 200),
               third = addJob(school, tablet, 400);
    User& user = openCustomerPage(school);
    user.click("One invoice for 3 jobs");
    user.waitToSee("3 jobs");
    expectEveryoneCanUse(*window);

    shop->issueInvoice(first); // on another computer
    user.waitToSee("No longer to be invoiced, and taken off the list: " + first->number);
    user.click("None");
    user.click("Issue invoice"); // nothing is chosen
    EXPECT_TRUE(shop->invoices.empty());
    user.click("All");
    user.click("Issue invoice");
    user.waitToSee("Save"); // the paper
    ASSERT_EQ(shop->invoices.size(), 1u);
    EXPECT_EQ(shop->invoices[0]->jobIds, (QStringList{second->id, third->id}));
    EXPECT_NE(shop->job(first->id)->invoiceNumber, shop->job(second->id)->invoiceNumber);
}

TEST_F(CustomersTest, FinishedLastMonthChoosesByTheDayOfCompletion) {
    const auto school = shop.addCustomer("School");
    const auto tablet = shop.addDevice(school, DeviceType::tablet);
    const auto at = [](int month, int day) { return Time::local(2026, month, day, 0); };
    const std::pair<std::optional<Time>, Time> cases[]{
        {at(2, 1), at(1, 1)}, {at(3, 1), at(2, 10)}, {std::nullopt, at(2, 28)}, {at(1, 31), at(1, 1)}};
    double price = 1;
    for (const auto& [completed, created] : cases) {
        Job& job = shop.change(addJob(school, tablet, price));
        job.completedAt = completed, job.createdAt = created;
        price *= 10;
    }
    User& user = openCustomerPage(school);
    user.click("One invoice for 4 jobs");
    user.click("Finished last month");
    user.waitToSee("2 jobs");
    user.click("Issue invoice");
    user.waitToSee("Save"); // the paper
    ASSERT_EQ(shop->invoices.size(), 1u);
    EXPECT_EQ(shop->invoiceTotal(*shop->invoices[0]), 101);
}
