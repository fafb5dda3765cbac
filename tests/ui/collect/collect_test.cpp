#include "models/format.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/collect/collect_page.h"
#include "ui/frame/global_search.h"
#include "ui/kit/text.h"
#include "ui/shop/open.h"

namespace {

class CollectTest : public ScreenTest {
protected:
    CollectTest() {
        offerMessage = [](const QString&, MessageKind) {};
    }

    // A repair that is ready, with so much to pay.
    Ref<Job> readyJob(double price) {
        const auto customer = shop.addCustomer("Karen Dahl");
        const auto job =
            shop->createJob(customer->id, shop.addDevice(customer, DeviceType::camera)->id, "Broken");
        if (price) shop->addLine(job, {.description = "Repair", .qty = 1, .unitPrice = price});
        shop.change(job).status = JobStatus::ready;
        shop.change(job).unlockCode = "1234";
        return shop->stored(job);
    }
    User& openFor(const Ref<Job>& job, QSize size = {1440, 900}) {
        open(text("Frame"), size);
        startFlow(collectJob(job->id));
        settle();
        return *user;
    }
    Ref<Job> collected(const Ref<Job>& job) {
        user->waitFor([&] { return shop->job(job->id)->status == JobStatus::collected; }, "the hand-over");
        return shop->job(job->id);
    }
    double owed(const Ref<Job>& job) { return shop->job(job->id)->balance(shop->settings); }
};

} // namespace

TEST_F(CollectTest, CashIsRoundedAndTheChangeShown) {
    shop->settings.cashRounding = 0.5;
    const auto job = readyJob(123.47);
    User& user = openFor(job);
    expectEveryoneCanUse(*window);
    user.click("Hand over");
    user.waitToSee("Choose how the customer pays.");
    user.click("Cash");
    user.waitToSee("Rounded to " + fmtMoney(123.5) + " for cash");
    expectEveryoneCanUse(*window);
    user.type("100");
    user.waitToSee(fmtMoney(23.5) + " short");
    user.type("\n");
    user.waitToSee("The cash received is less than the total.");
    user.click("hand-over");
    user.type("200"); // the keyboard is at what is wrong
    user.waitToSee("Change: " + fmtMoney(76.5));
    user.click("Print the invoice");
    user.doubleClick("hand-over"); // does nothing twice
    const auto after = collected(job);
    ASSERT_EQ(after->payments.size(), 1);
    EXPECT_EQ(after->payments[0].amount, 123.5);
    EXPECT_DOUBLE_EQ(after->payments[0].rounding, -0.03);
    EXPECT_NEAR(owed(job), 0, 1e-9);
    EXPECT_TRUE(after->invoiceNumber);
    EXPECT_EQ(after->unlockCode, "");
    user.waitToSee(job->number + " collected");
}

// They pay only by their own buttons, which lower a balance.
TEST_F(CollectTest, GiftCardsAndCreditAreNoWayToPayByName) {
    shop->settings.paymentMethods << "Gift card"
                                  << "Customer credit"
                                  << "Voucher";
    User& user = openFor(readyJob(100));
    user.waitToSee("Voucher");
    EXPECT_FALSE(user.sees("Gift card"));
    EXPECT_FALSE(user.sees("Customer credit"));
}

TEST_F(CollectTest, MoneyThatWentBackIsntPaidAndTooMuchIsTold) {
    const auto job = readyJob(199);
    shop->issueInvoice(job);
    shop->addPayment(job, {.amount = 199, .method = "Card"});
    shop->creditJob(job, {.lines = {{0, 1}}, .reason = "Wrong price", .settlement = Settlement::refund});
    User& user = openFor(job);
    user.waitToSee("To pay");
    EXPECT_FALSE(user.sees(fmtMoney(199) + " already paid of " + fmtMoney(199)));

    shop->addPayment(job, {.amount = 400, .method = "Card"});
    user.waitToSee("Nothing to pay");
    user.waitToSee("Overpaid by " + fmtMoney(201) + ": refund or credit the customer.");
    expectEveryoneCanUse(*window);

    TestMember member; // whose main computer could be giving it back too
    shop->memberClient = &member;
    user.click("Give back " + fmtMoney(201));
    user.waitToSee("Needs the main computer, which is off. Try again when it's back.");
    shop->memberClient = nullptr;
    user.click("Give back " + fmtMoney(201));
    user.waitToSee(fmtMoney(201) + " to give back");
    expectEveryoneCanUse(*window);
    user.click("Keep as credit for Karen Dahl");
    user.press(Qt::Key_Escape);
    EXPECT_EQ(owed(job), -201);
    user.click("Give back " + fmtMoney(201));
    user.click("Cash");
    user.doubleClickSlowly("Give back " + fmtMoney(201));
    user.waitUntilGone("Overpaid by " + fmtMoney(201) + ": refund or credit the customer.");
    EXPECT_EQ(shop->job(job->id)->payments.last().amount, -201);
    EXPECT_EQ(owed(job), 0);
}

TEST_F(CollectTest, ARestSmallerThanHalfACoinIsSettledInCash) {
    shop->settings.cashRounding = 0.5;
    const auto job = readyJob(0.2);
    User& user = openFor(job);
    user.click("Cash");
    user.click("Print the invoice");
    user.click("hand-over");
    EXPECT_EQ(collected(job)->payments[0].amount, 0);
    EXPECT_NEAR(owed(job), 0, 1e-9);
}

TEST_F(CollectTest, CreditPaysFirstAndTheRestMayWait) {
    const auto job = readyJob(40);
    shop.change(shop->customer(job->customerId)).credit = 25;
    User& user = openFor(job);
    user.click("Use credit (" + fmtMoney(25) + ")");
    user.waitToSee(fmtMoney(15));
    user.click("Hand over without payment");
    user.click("Print the service report");
    EXPECT_FALSE(user.sees("How does the customer pay?"));
    user.click("hand-over");
    collected(job);
    EXPECT_EQ(shop->customer(job->customerId)->credit, 0);
    EXPECT_EQ(owed(job), 15);
}

TEST_F(CollectTest, APartPaymentNeedsTheMainComputer) {
    TestMember member;
    const auto job = readyJob(123.47);
    shop.change(shop->customer(job->customerId)).credit = 10;
    User& user = openFor(job);
    shop->memberClient = &member;
    user.click("Use credit (" + fmtMoney(10) + ")");
    user.click("Card");
    user.click("Part payment");
    EXPECT_EQ(user.valueOf("Paying now (DKK)"), fmtNumber(113.47));
    user.type("200\n");
    user.waitToSee("The amount is more than what is left to pay.");
    user.fill("Paying now (DKK)", "50");
    user.click("Print the invoice");
    user.click("hand-over");
    user.waitToSee("Needs the main computer, which is off. Try again when it's back.");
    EXPECT_TRUE(shop->job(job->id)->payments.isEmpty()); // nor was the credit spent
    member.reachable = true;
    user.click("hand-over");
    collected(job);
    EXPECT_NEAR(owed(job), 63.47, 1e-9);
    shop->memberClient = nullptr;
}

TEST_F(CollectTest, ASignatureIsKeptAndThePaperFollows) {
    const auto job = readyJob(0);
    User& user = openFor(job);
    user.click("Tap to sign");
    user.draw("signature-pad", {{0.2, 0.3}, {0.5, 0.7}, {0.8, 0.3}});
    user.click("Done");
    user.waitToSee("Print the service report");
    user.click("Hand over");
    user.waitToSee("Service report"); // ready to print
    const auto after = collected(job);
    EXPECT_TRUE(after->collectionSignature);
    EXPECT_FALSE(after->invoiceNumber);
    user.click("page-close");
    user.waitToSee("Frame");
}

TEST_F(CollectTest, WhatCameByPostGoesBackWithItsNumber) {
    const auto job = readyJob(0);
    shop->markByPost(job, "Kajvej 14", {});
    User& user = openFor(job);
    EXPECT_TRUE(user.sees("Send back " + job->number));
    expectEveryoneCanUse(*window);
    user.fill("Tracking number", " TR1 ");
    user.click("Hand over");
    EXPECT_EQ(collected(job)->returnTracking, "TR1");
    user.waitToSee("Service report");
    user.click("page-close");
    user.waitToSee(job->number + " collected");
}

TEST_F(CollectTest, AJobThatWasCollectedElsewhereIsNotCollectedAgain) {
    const auto job = readyJob(50);
    User& user = openFor(job);
    user.click("Card");
    shop->handOver(job, Payment{.amount = 50, .method = "Cash"});
    user.click("Hand over");
    user.waitToSee(job->number + " is closed already.");
    EXPECT_EQ(shop->job(job->id)->payments.size(), 1);
}

TEST_F(CollectTest, TheSearchOffersToCollectWhatIsReady) {
    const auto job = readyJob(50);
    User& user = open(text("Frame"));
    startFlow(showGlobalSearch());
    user.fill("global-search", "karen");
    user.click("Collect");
    user.waitToSee("Collect " + job->number);
}
