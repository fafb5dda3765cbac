#include "data/hand_over.h"
#include "data/job_invoice.h"
#include "data/takings.h"
#include "data/today.h"
#include "models/format.h"
#include "support/shop.h"
#include "util/money.h"

#include <gmock/gmock.h>

using testing::DoubleNear;
using testing::ElementsAre;
using testing::HasSubstr;

// The money side of whole repairs. Each life runs twice: once alone on this computer, and once while others
// of the shop replace every record before each step, so that what the screen holds is always stale.
class Money : public testing::TestWithParam<bool> {
protected:
    Money() {
        shop->settings.loyaltyEvery = 100;
        shop->settings.pointValue = 5;
        owner = shop.addCustomer("Ida Holm");
        phone = shop.addDevice(owner, DeviceType::phone);
        screen = shop.addPart("Screen", 799.80, 3);
    }

    void news() {
        if (GetParam()) shop.replaceRecords();
    }

    Ref<Job> repair(double labour) {
        const Ref<Job> job = shop->createJob(owner->id, phone->id, "Broken");
        shop->addLine(job, {.description = "Labour", .qty = 1, .unitPrice = labour, .isPart = false});
        return job;
    }
    double balance(const Ref<Job>& job) { return shop->job(job->id)->balance(shop->settings); }
    double credit() { return shop->customer(owner->id)->credit; }
    double points() { return shop->customer(owner->id)->points; }
    int stock() { return shop->item(screen->id)->stock; }
    double taken(const char* method) { return takings(*shop, shop.now).byMethod.value(QString(method)); }

    TestShop shop;
    Ref<Customer> owner;
    Ref<Device> phone;
    Ref<PriceItem> screen;
};
INSTANTIATE_TEST_SUITE_P(, Money, testing::Bool(),
                         [](const auto& info) { return info.param ? "recordsReplaced" : "alone"; });

TEST_P(Money, FromCheckInToANewInvoice) {
    const Ref<Job> job = shop->createJob(owner->id, phone->id, "Broken screen");
    const LineItem labour{.description = "Labour", .qty = 1, .unitPrice = 200, .isPart = false};
    const auto pay = [&](const char* method, double amount) {
        Payment payment{.amount = amount, .method = method};
        payment.rounding = shop->cashRoundingFor(job, method, amount);
        shop->addPayment(job, payment);
    };
    const CreditRequest everything{.lines = {{0, 1}, {1, 1}},
                                   .restock = {0},
                                   .reason = "Wrong colour",
                                   .settlement = Settlement::refund};

    struct Step {
        const char* what;
        std::function<void()> action;
        double balance;
        int stock;
        double cash, card, points;
        const char *invoice, *note;
    };
    const Step steps[] = {
        {"part", [&] { shop->addItemToJob(job, screen); }, 799.80, 2, 0, 0, 0, "", "Job created"},
        {"labour", [&] { shop->addLine(job, labour); }, 999.80, 2, 0, 0, 0, "", "Job created"},
        {"quote", [&] { shop->markQuoteSent(job); }, 999.80, 2, 0, 0, 0, "", "Quote sent: 999,80"},
        {"yes", [&] { shop->approveQuote(job); }, 999.80, 2, 0, 0, 0, "", "Status changed to In repair"},
        {"invoice", [&] { shop->issueInvoice(job); }, 999.80, 2, 0, 0, 0, "INV-2026-0001",
         "Invoice INV-2026-0001 issued"},
        {"again", [&] { shop->issueInvoice(job); }, 999.80, 2, 0, 0, 0, "INV-2026-0001",
         "Invoice INV-2026-0001 issued"},
        {"cash", [&] { pay("Cash", 1000); }, 0, 2, 1000, 0, 10, "INV-2026-0001",
         "Payment received: 1.000,00"},
        {"credit note", [&] { shop->creditJob(job, everything); }, 200, 3, 0, 0, 10, "",
         "Credit note CN-2026-0001: 999,80"},
        {"new invoice", [&] { shop->issueInvoice(job); }, 200, 3, 0, 0, 10, "INV-2026-0002",
         "Invoice INV-2026-0002 issued"},
        {"collected", [&] { shop->handOver(job, Payment{.amount = 200, .method = "Card"}); }, 0, 3, 0, 200,
         12, "INV-2026-0002", "Status changed to Collected"},
    };
    for (const Step& step : steps) {
        SCOPED_TRACE(step.what);
        news();
        step.action();
        const Ref<Job> now = shop->job(job->id);
        EXPECT_NEAR(balance(job), step.balance, 1e-9);
        EXPECT_EQ(stock(), step.stock);
        EXPECT_NEAR(taken("Cash"), step.cash, 1e-9);
        EXPECT_NEAR(taken("Card"), step.card, 1e-9);
        EXPECT_EQ(points(), step.points);
        EXPECT_EQ(now->invoiceNumber.value_or(""), step.invoice);
        EXPECT_THAT(now->notes.last().text.toStdString(), HasSubstr(step.note));
    }
    const Ref<Job> closed = shop->job(job->id);
    ASSERT_EQ(closed->creditNotes.size(), 1);
    EXPECT_EQ(closed->creditNotes[0].number, "CN-2026-0001");
    EXPECT_EQ(closed->creditNotes[0].refundAmount, 1000);
    EXPECT_EQ(closed->creditNotes[0].refundRounding, -0.20);
    EXPECT_EQ(closed->creditedInvoices[0].number, "INV-2026-0001");
    EXPECT_EQ(shop->creditableQty(closed, 0), 1);
}

TEST_P(Money, ACreditFirstReducesWhatIsOwed) {
    const Ref<Job> job = repair(100);
    shop->issueInvoice(job);
    news();
    EXPECT_EQ(shop->creditJob(job, {.amount = 40, .reason = "Late"}).settlement, Settlement::none);
    EXPECT_EQ(balance(job), 60);
    shop->addPayment(job, {.amount = 60, .method = "Card"});
    news();
    const CreditNote kept =
        shop->creditJob(job, {.amount = 40, .reason = "Later", .settlement = Settlement::credit});
    EXPECT_EQ(kept.movedToCredit, 40);
    EXPECT_EQ(kept.deducted(), 0);
    EXPECT_EQ(balance(job), 0);
    EXPECT_EQ(credit(), 40);
    EXPECT_TRUE(shop->job(job->id)->invoiceNumber);

    const Ref<Job> next = repair(30);
    news();
    EXPECT_EQ(shop->payWithCredit(next, 100)->amount, 30);
    EXPECT_EQ(credit(), 10);
    EXPECT_EQ(taken("Customer credit"), 0);
    news();
    shop->removePayment(next, shop->stored(next)->payments[0]);
    EXPECT_EQ(credit(), 40);
    EXPECT_EQ(balance(next), 30);
}

TEST_P(Money, ACombinedInvoiceIsPaidToTheCent) {
    shop->settings.pricesIncludeTax = false;
    Records<Job> jobs{repair(10.02), repair(10.02), repair(10.02)}; // 12.525 each
    for (const auto& job : jobs) shop.change(job).taxRate.reset(), shop.change(job).pricesIncludeTax.reset();
    news();
    EXPECT_EQ(shop->invoiceableJobs(owner->id).size(), 3u);
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    shop->settings.taxRate = 0; // the invoice stays as it is
    EXPECT_NEAR(shop->invoiceTotal(*invoice), 37.575, 1e-9);
    EXPECT_EQ(shop->invoiceableJobs(owner->id).size(), 0u);

    news();
    shop->payCombined(invoice, shop.now, "Bank transfer", "", 37.57);
    double paid = 0;
    for (const auto& job : shop->jobsOfInvoice(*invoice)) {
        ASSERT_EQ(job->payments.size(), 1);
        EXPECT_NEAR(job->payments[0].amount, 12.525, 0.02);
        EXPECT_EQ(job->payments[0].note, "Invoice " + invoice->number);
        paid += job->payments[0].amount;
    }
    EXPECT_NEAR(paid, 37.57, 1e-9);
    for (const auto& job : shop->jobsOfInvoice(*invoice))
        EXPECT_EQ(job->payState(shop->settings), PayState::paid);
    EXPECT_NEAR(taken("Bank transfer"), 37.57, 1e-9);
}

TEST_P(Money, ACombinedInvoiceIsPaidInWholeCoins) {
    for (const auto& [price, paid] : {std::pair{49.75, 150.0}, {49.70, 149.5}, {0.20, 100.0}}) {
        const Records<Job> jobs{repair(100), repair(price)};
        const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
        news();
        shop->payCombined(invoice, shop.now, "Cash", "", paid);
        for (const Ref<Job>& job : jobs) EXPECT_EQ(balance(job), 0) << price;
        EXPECT_EQ(amountToGiveBack(*shop, *shop->stored(jobs[1])), 0) << price;
    }
    EXPECT_EQ(taken("Cash"), 399.5);
}

TEST_P(Money, HalfACentLeavesNoJobOfAnInvoiceOpen) {
    shop->settings.pricesIncludeTax = false;
    for (const double amount : {75.22, 75.23}) {
        Records<Job> jobs;
        for (int i = 0; i < 6; ++i) jobs.push_back(repair(10.03)); // 12.5375 each, 75.225 together
        const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
        news();
        shop->payCombined(invoice, shop.now, "Card", "", amount);
        for (const auto& job : shop->jobsOfInvoice(*invoice))
            EXPECT_EQ(job->payState(shop->settings), PayState::paid) << amount;
    }
}

TEST_P(Money, WhatWasPaidTooMuchForOneJobPaysForTheOthersOfAnInvoice) {
    const Records<Job> jobs{repair(60), repair(60)};
    shop->addPayment(jobs[0], {.amount = 100, .method = "Card"});
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    news();
    shop->payCombined(invoice, shop.now, "Card", "", 20);
    EXPECT_EQ(balance(jobs[0]), 0);
    EXPECT_EQ(balance(jobs[1]), 0);
    EXPECT_EQ(taken("Card"), 120);
    for (const auto& job : shop->jobsOfInvoice(*invoice)) EXPECT_EQ(job->paid(), 60);
}

TEST_P(Money, ADepositThatCoversAnInvoicePaysForAllItsJobs) {
    const Records<Job> jobs{repair(60), repair(60), repair(60)};
    const auto unpaid = [&] { return std::pair(shop->unpaidJobs().size(), shop->outstanding()); };
    const auto kept = [&] {
        double sum = 0;
        for (const auto& job : jobs) sum += shop->stored(job)->netPaid();
        return sum;
    };
    shop->addPayment(jobs[1], {.amount = 90, .method = "Cash"});
    shop->addPayment(jobs[1], {.amount = 150, .method = "Card"});
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    news();
    EXPECT_EQ(unpaid(), std::pair(size_t(0), 0.0));
    EXPECT_EQ(shop->invoiceBalance(*invoice), -60);
    EXPECT_EQ(taken("Cash"), 90);
    EXPECT_EQ(taken("Card"), 150);
    EXPECT_EQ(points(), 2.4);

    // What was paid too much takes the place of a payment that is removed.
    shop->removePayment(jobs[0], shop->stored(jobs[0])->payments[0]);
    EXPECT_EQ(kept(), 180);
    EXPECT_EQ(unpaid(), std::pair(size_t(0), 0.0));
    EXPECT_EQ(points(), 1.8);

    news();
    shop->invoices.clear();
    EXPECT_EQ(unpaid(), std::pair(size_t(0), 0.0));
    while (kept() > 0)
        for (const auto& job : jobs)
            if (const Ref<Job> now = shop->stored(job); !now->payments.isEmpty())
                shop->removePayment(job, now->payments[0]);
    EXPECT_EQ(unpaid(), std::pair(size_t(3), 180.0));
    EXPECT_EQ(takings(*shop, shop.now).total(), 0);
    EXPECT_EQ(points(), 0);
}

TEST_P(Money, NobodyOwesACancelledJobOfAnInvoice) {
    const Records<Job> jobs{repair(60), repair(60)};
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    shop->setStatus(jobs[0], JobStatus::cancelled);
    news();
    EXPECT_EQ(shop->invoiceBalance(*invoice), 60);
    shop->payCombined(invoice, shop.now, "Card", "", 60);
    EXPECT_TRUE(shop->unpaidJobs().empty());
}

TEST_P(Money, ACombinedInvoiceAsksForNoCentThatNobodyOwes) {
    shop->settings.pricesIncludeTax = false;
    for (const bool paidFirst : {true, false}) {
        const Records<Job> jobs{repair(10.02), repair(10.02)}; // 12.525 each, 25.05 together
        shop->addPayment(jobs[paidFirst ? 0 : 1], {.amount = 12.53, .method = "Card"});
        const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
        news();
        EXPECT_NEAR(shop->invoiceBalance(*invoice), 12.52, 1e-9);
        shop->payCombined(invoice, shop.now, "Card", "", 12.52);
        EXPECT_EQ(shop->invoiceBalance(*invoice), 0);
        for (const auto& job : shop->jobsOfInvoice(*invoice)) {
            EXPECT_EQ(job->payState(shop->settings), PayState::paid);
            EXPECT_EQ(job->payments.size(), 1);
        }
    }
}

TEST_P(Money, APaymentOfACombinedInvoiceNeitherGivesNorTakesPoints) {
    const Ref<Job> job = repair(100), earning = repair(250);
    shop->addPayment(earning, {.amount = 250, .method = "Card"});
    shop->payCombined(shop->issueCombinedInvoice(owner->id, {job}), shop.now, "Card", "", 100);
    EXPECT_EQ(points(), 2.5);
    shop.reopen();
    shop->removePayment(job, shop->job(job->id)->payments[0]);
    EXPECT_EQ(points(), 2.5);
}

TEST_P(Money, PaymentsFillTheJobsOfAnInvoiceInOrder) {
    const Records<Job> jobs{repair(60), repair(30), repair(20)};
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    const auto open = [&] { return std::vector{balance(jobs[0]), balance(jobs[1]), balance(jobs[2])}; };
    news();
    shop->payCombined(invoice, shop.now, "Card", "", 100);
    EXPECT_THAT(open(), ElementsAre(0, 0, 10));
    news();
    shop->payCombined(invoice, shop.now, "Card", "", 15);
    EXPECT_THAT(open(), ElementsAre(0, 0, -5));
    shop->creditJob(jobs[0], {.amount = 60, .reason = "Gift", .settlement = Settlement::refund});
    EXPECT_EQ(shop->invoiceTotal(*invoice), 110);
    EXPECT_EQ(shop->invoiceBalance(*invoice), -5);
}

TEST_P(Money, GiftCardsPayAndTakeRefundsBack) {
    const Ref<GiftCard> card = shop->sellGiftCard("Card", 500);
    const auto left = [&] { return shop->giftCardByCode(card->code)->balance; };
    const Ref<Job> job = repair(300);
    shop->issueInvoice(job);
    news();
    const auto payment = shop->payWithGiftCard(job, card->code.toLower().replace('-', ' '));
    ASSERT_TRUE(payment);
    EXPECT_EQ(left(), 200);
    EXPECT_EQ(balance(job), 0);
    EXPECT_FALSE(shop->payWithGiftCard(job, card->code));

    news();
    shop->creditJob(job, {.amount = 100, .reason = "Late", .settlement = Settlement::refund});
    EXPECT_EQ(left(), 300);
    news();
    shop->removePayment(job, *payment);
    EXPECT_EQ(left(), 600);

    EXPECT_EQ(points(), 0);
    EXPECT_EQ(shop->owedToCustomers(), 600);
    EXPECT_EQ(takings(*shop, shop.now).total(), 500); // only the card itself was money
    EXPECT_EQ(revenueSince(*shop, shop.now), 0);
}

TEST_P(Money, AGiftCardThatPaidTwiceAtOnceIsTold) {
    const Ref<GiftCard> card = shop->sellGiftCard("Card", 100);
    const Ref<Job> first = repair(100), second = repair(80);
    shop->payWithGiftCard(first, card->code);
    shop.now = shop.now + std::chrono::minutes(1);
    shop->addPayment(second, {.amount = 80, .method = "Gift card", .note = card->code});
    shop.change(card).balance = -80; // as two computers' payments come together
    EXPECT_EQ(attentionCounts(*shop, shop.now).overdrawn, 1);
    EXPECT_EQ(jobOfOverdrawnCard(*shop)->id, second->id);
    EXPECT_EQ(shop->owedToCustomers(), 0);
    news();
    TestMember away; // both computers would put the money back onto the card
    shop->memberClient = &away;
    EXPECT_THROW(shop->removePayment(second, shop->stored(second)->payments[0]), MainUnavailable);
    shop->memberClient = nullptr;
    shop.now = card->expires;
    shop->removePayment(second, shop->stored(second)->payments[0]);
    EXPECT_EQ(attentionCounts(*shop, shop.now).overdrawn, 0);
    EXPECT_EQ(credit(), 0);
    EXPECT_EQ(balance(second), 80);
}

TEST_P(Money, NothingGoesBackOntoAnExpiredGiftCard) {
    const Ref<GiftCard> card = shop->sellGiftCard("Card", 200);
    const Ref<Job> job = repair(100), other = repair(100);
    shop->issueInvoice(job);
    shop->payWithGiftCard(job, card->code);
    const auto payment = shop->payWithGiftCard(other, card->code);
    shop.now = card->expires;
    CreditRequest request{.amount = 100, .reason = "Late", .settlement = Settlement::refund};
    EXPECT_THROW(shop->creditJob(job, request), Refusal);
    request.settlement = Settlement::credit;
    news();
    shop->creditJob(job, request);
    EXPECT_EQ(credit(), 100);
    news();
    shop->removePayment(other, *payment);
    EXPECT_EQ(credit(), 200);
    EXPECT_EQ(shop->owedToCustomers(), 200);
}

TEST_P(Money, PointsComeWithPaymentsAndBecomeCredit) {
    const Ref<Job> job = repair(370);
    const Payment payment{.amount = 370, .method = "Card"};
    shop->addPayment(job, payment);
    EXPECT_EQ(points(), 3.7);
    news();
    EXPECT_EQ(shop->redeemPoints(owner), 15);
    EXPECT_EQ(points(), 0.7);
    EXPECT_EQ(credit(), 15);
    EXPECT_EQ(shop->redeemPoints(owner), 0);
    news();
    shop->removePayment(job, payment);
    EXPECT_EQ(points(), 0);
}

TEST_P(Money, WhatWasPaidTooMuchGoesBackAndRemovingThatUndoesIt) {
    shop->settings.cashRounding = 0.5;
    const struct {
        const char* method;
        double cash, card, credit, points;
    } cases[]{
        {"Cash", 100, 0, 0, 1},               // rounded to the coin
        {"Card", 200, -99.8, 0, 1.002},       // another way than it came
        {"Customer credit", 200, 0, 99.8, 2}, // stays in the shop
    };
    for (const auto& [method, cash, card, credit, points] : cases) {
        SCOPED_TRACE(method);
        const Ref<Job> refused = repair(900);
        shop->addPayment(refused, {.amount = 200, .method = "Cash"});
        shop->settings.diagnosisFee = 100.2;
        news();
        shop->declineQuote(refused, true);
        news();
        shop->giveBack(refused, method);
        shop->giveBack(refused, method); // nothing is left
        EXPECT_NEAR(balance(refused), 0, 1e-9);
        EXPECT_NEAR(taken("Cash"), cash, 1e-9);
        EXPECT_NEAR(taken("Card"), card, 1e-9);
        EXPECT_NEAR(this->credit(), credit, 1e-9);
        EXPECT_EQ(takings(*shop, shop.now).paymentsCount, 1);
        EXPECT_EQ(this->points(), points);
        news();
        shop->removePayment(refused, shop->stored(refused)->payments.last());
        EXPECT_NEAR(balance(refused), -99.8, 1e-9);
        EXPECT_EQ(this->credit(), 0);
        EXPECT_EQ(this->points(), 2);
        shop->removePayment(refused, shop->stored(refused)->payments.last());
    }
}

TEST_P(Money, PointsGoBackAsFarAsTheyWereGivenAndComeAgain) {
    const Ref<Job> job = repair(300);
    shop->addPayment(job, {.amount = 300, .method = "Card"});
    shop->redeemPoints(owner);
    shop->addPayment(repair(50), {.amount = 50, .method = "Card"});
    EXPECT_EQ(points(), 0.5);
    news();
    shop->setStatus(job, JobStatus::cancelled);
    EXPECT_EQ(shop->stored(job)->owed(shop->settings), -300);
    shop->giveBack(job, "Card");
    EXPECT_EQ(points(), 0); // the others are spent
    EXPECT_EQ(shop->stored(job)->payState(shop->settings), PayState::none);
    news();
    shop->removePayment(job, shop->stored(job)->payments.last());
    EXPECT_EQ(points(), 0.5);

    const Ref<Job> byCredit = repair(15); // earns nothing
    shop->payWithCredit(byCredit, 15);
    shop->setStatus(byCredit, JobStatus::cancelled);
    news();
    shop->giveBack(byCredit, "Cash");
    EXPECT_EQ(points(), 0.5);
}

TEST_P(Money, NobodyOwesHalfACentOfACancelledJob) {
    shop->settings.pricesIncludeTax = false;
    const Ref<Job> job = repair(80.02); // 100.025
    shop->issueInvoice(job);
    shop->addPayment(job, {.amount = 100.03, .method = "Card", .rounding = -0.005});
    shop->creditJob(job, {.lines = {{0, 1}}, .reason = "Late", .settlement = Settlement::credit});
    news();
    shop->setStatus(job, JobStatus::cancelled);
    EXPECT_EQ(shop->stored(job)->owed(shop->settings), 0);
}

TEST_P(Money, PaymentsRemovedInAnyOrderLeaveNoPoints) {
    for (const bool firstFirst : {true, false}) {
        const Ref<Job> job = repair(100);
        shop->addPayment(job, {.amount = 100, .method = "Card"});
        shop->setStatus(job, JobStatus::cancelled);
        shop->giveBack(job, "Card");
        for (int left = 2; left > 0; --left) {
            news();
            const QList<Payment> payments = shop->stored(job)->payments;
            shop->removePayment(job, firstFirst ? payments.first() : payments.last());
        }
        EXPECT_EQ(points(), 0) << firstFirst;
    }
}

TEST_P(Money, NothingIsLeftOfWhatWentBack) {
    const Ref<Job> job = repair(61.09);
    for (const double part : {35.94, 25.15}) shop->addPayment(job, {.amount = part, .method = "Card"});
    shop->setStatus(job, JobStatus::cancelled);
    shop->giveBack(job, "Card");
    EXPECT_EQ(shop->stored(job)->netPaid(), 0);
    EXPECT_EQ(taken("Card"), 0); // what the day report shows
}

TEST_P(Money, ADividedPaymentTakesItsPointsOnce) {
    const Records<Job> jobs{repair(60), repair(60)};
    shop->addPayment(jobs[0], {.amount = 120, .method = "Card"});
    shop->addPayment(repair(300), {.amount = 300, .method = "Card"});
    news();
    shop->issueCombinedInvoice(owner->id, jobs); // half of it pays for the other job
    for (const Ref<Job>& job : jobs) {
        news();
        ASSERT_EQ(shop->stored(job)->payments.size(), 1);
        shop->removePayment(job, shop->stored(job)->payments[0]);
    }
    EXPECT_EQ(points(), 3);
}

TEST_P(Money, CreditGivenBackAndSpentCantBeTakenAway) {
    const Ref<Job> job = repair(100);
    shop->addPayment(job, {.amount = 100, .method = "Card"});
    shop->setStatus(job, JobStatus::cancelled);
    shop->giveBack(job, "Customer credit");
    shop->payWithCredit(repair(60), 60);
    news();
    EXPECT_THROW(shop->removePayment(job, shop->stored(job)->payments.last()), ShopError);
    EXPECT_EQ(credit(), 40);
    EXPECT_EQ(shop->stored(job)->owed(shop->settings), 0);
}

TEST_P(Money, WhatOtherJobsOfAnInvoiceNeedDoesntGoBack) {
    const Records<Job> jobs{repair(60), repair(60)};
    shop->addPayment(jobs[0], {.amount = 130, .method = "Card"});
    const Ref<CombinedInvoice> invoice = shop->issueCombinedInvoice(owner->id, jobs);
    news();
    EXPECT_EQ(amountToGiveBack(*shop, *shop->stored(jobs[0])), 10);
    shop->giveBack(jobs[0], "Card");
    EXPECT_EQ(shop->invoiceBalance(*invoice), 0);
    EXPECT_EQ(taken("Card"), 120);
}

TEST_P(Money, RestockedPartsStayInStockWhenTheJobIsCancelled) {
    const Ref<Job> job = repair(100);
    shop->addItemToJob(job, screen);
    shop->addItemToJob(job, screen);
    shop->issueInvoice(job);
    EXPECT_EQ(stock(), 1);
    shop->creditJob(job, {.lines = {{1, 1}}, .restock = {1}, .reason = "Not needed"});
    EXPECT_EQ(stock(), 2);
    news();
    shop->setStatus(job, JobStatus::cancelled);
    EXPECT_EQ(stock(), 3);
    news();
    shop->setStatus(job, JobStatus::repairing);
    EXPECT_EQ(stock(), 2);
}

TEST_P(Money, ADayAtTheCounter) {
    shop->settings.cashFloat = 100;
    const LineItem screens{.description = "Screen", .qty = 2, .unitPrice = 49.985, .itemId = screen->id};
    const Ref<Sale> sale = shop->createSale({screens}, "Cash", {.customerId = owner->id, .tendered = 200});
    EXPECT_EQ(sale->number, "R-2026-00001");
    EXPECT_EQ(sale->rounding, 0.03);
    EXPECT_EQ(stock(), 1);
    shop->addPayment(repair(50), {.amount = 50, .method = " cash "});
    shop->sellGiftCard("Card", 25);
    shop->savePurchase({.lines = {{.description = "Stamps", .qty = 1, .unitPrice = 15}}, .method = "Cash"});

    news();
    const CreditNote back = shop->creditSale(
        sale, {.lines = {{0, 1}}, .restock = {0}, .reason = "Spare", .settlement = Settlement::refund});
    EXPECT_EQ(back.refundAmount, 50);
    EXPECT_EQ(stock(), 2);
    EXPECT_EQ(shop->sales[0]->creditableQty(0), 1);

    const DayTakings day = takings(*shop, shop.now);
    EXPECT_EQ(day.cash, 100);
    EXPECT_EQ(day.total(), 125);
    EXPECT_EQ(day.paymentsCount, 1);
    EXPECT_EQ(day.sales.size(), 1u);
    EXPECT_EQ(day.refunds.size(), 1);
    EXPECT_EQ(shop->closeDay(shop.now, 185, "")->expectedCash, 185);
    EXPECT_EQ(shop->closeDay(shop.now, 180, "Counted again"), shop->cashUpFor(shop.now));
    EXPECT_THAT(moneyInByDay(*shop, shop.now.startOfDay(), shop.now.plusDays(1)),
                ElementsAre(std::pair(shop.now.startOfDay(), 125)));
    EXPECT_EQ(revenueSince(*shop, shop.now), 100);
    EXPECT_EQ(takings(*shop, shop.now.plusDays(1)).total(), 0);

    shop.now = shop.now + std::chrono::hours(1);
    const Ref<CashUp> last = shop->closeDay(shop.now, 185, "Found it");
    std::ranges::reverse(shop->cashUps); // as another computer may have them
    EXPECT_EQ(shop->cashUpFor(shop.now), last);
}

TEST_P(Money, WhatIsPaidToTheSmallestCoinIsPaid) {
    shop->settings.pricesIncludeTax = false;
    const struct {
        int decimals;
        double taxRate, price, paid;
        PayState state;
    } cases[]{
        {2, 25, 10.02, 12.52, PayState::paid},    {2, 25, 10.02, 12.53, PayState::paid},
        {2, 25, 10.02, 12.51, PayState::partial}, {2, 8.25, 49.99, 54.11, PayState::paid},
        {0, 0, 114.4, 114, PayState::paid},       {0, 0, 114.4, 113, PayState::partial},
    };
    for (const auto& [decimals, taxRate, price, paid, state] : cases) {
        shop->settings.currencyDecimals = decimals;
        shop->settings.taxRate = taxRate;
        const Ref<Job> job = repair(price);
        shop->issueInvoice(job);
        news();
        shop->addPayment(job, {.amount = paid, .method = "Card"});
        EXPECT_EQ(shop->stored(job)->payState(shop->settings), state) << price << ' ' << paid;
        EXPECT_EQ(shop->unpaidJobs().empty(), state == PayState::paid) << price << ' ' << paid;
        shop->jobs.clear();
    }
}

TEST_P(Money, TheDrawerHoldsWhatTheDayExpects) {
    shop->settings.pricesIncludeTax = false;
    shop->settings.taxRate = 8.25;
    shop->settings.cashRounding = 0;
    for (int i = 0; i < 200; ++i)
        shop->createSale({{.description = "Case", .qty = 1, .unitPrice = 9.99}}, "Cash");
    for (int i = 0; i < 200; ++i) {
        const Ref<Job> job = repair(9.99);
        news();
        handOver(*shop, job->id, {.method = "Cash"}, {});
        EXPECT_EQ(balance(job), 0);
    }
    EXPECT_NEAR(shop->closeDay(shop.now, {}, "")->expectedCash, 400 * 10.81, 1e-6);
}

TEST_P(Money, ACashSaleTakesWholeCoins) {
    shop->settings.pricesIncludeTax = false;
    for (int cents = 1000; cents < 1200; ++cents) {
        const Ref<Sale> sale = shop->createSale({{.qty = 1, .unitPrice = cents / 100.0}}, "Cash");
        EXPECT_EQ(sale->amountPaid(), roundCash(sale->totals().gross, 0.5)) << cents;
    }
}

TEST_P(Money, CreditNotesTogetherGiveBackWhatWasPaid) {
    shop->settings.pricesIncludeTax = false;
    for (const double taxRate : {25.0, 8.25})
        for (int cents = 1000; cents < 1100; ++cents) {
            shop->settings.taxRate = taxRate;
            const LineItem cases{.description = "Case", .qty = 2, .unitPrice = cents / 100.0};
            const auto refund = [](QMap<int, double> lines, double amount) {
                return CreditRequest{.lines = std::move(lines),
                                     .amount = amount,
                                     .reason = "Late",
                                     .settlement = Settlement::refund};
            };
            const Ref<Sale> byLine = shop->createSale({cases}, "Card");
            const Ref<Sale> byAmount = shop->createSale({cases}, "Card");
            const double paid = roundToCents(byLine->amountPaid());
            double back = 0;
            for (int i = 0; i < 2; ++i) back += shop->creditSale(byLine, refund({{0, 1}}, 0)).refundAmount;
            EXPECT_NEAR(back, paid, 1e-6) << cents;
            back = shop->creditSale(byAmount, refund({}, 10.02)).refundAmount;
            back += shop->creditSale(byAmount, refund({}, roundToCents(paid - back))).refundAmount;
            EXPECT_NEAR(back, paid, 1e-6) << cents;
            EXPECT_TRUE(shop->stored(byAmount)->fullyCredited()) << cents;
        }
}

TEST_P(Money, AVoidedSaleCountsOnBothDaysOrOnNone) {
    const auto sell = [&](double price) {
        return shop->createSale({{.description = "Cable", .qty = 1, .unitPrice = price}}, "Card");
    };
    const Ref<Sale> kept = sell(20), sameDay = sell(5);
    const Time monday = shop.now, tuesday = monday.plusDays(1);
    shop.change(sameDay).voidedAt = monday;
    shop.change(kept).voidedAt = tuesday;
    news();
    const DayTakings first = takings(*shop, monday), second = takings(*shop, tuesday);
    EXPECT_EQ(first.total(), 20);
    EXPECT_EQ(first.sales.size(), 1u);
    EXPECT_EQ(first.voided, 1);
    EXPECT_EQ(second.total(), -20);
    EXPECT_EQ(second.voided, 1);
}

TEST_P(Money, ARefusalChangesNothing) {
    const Ref<Job> open = repair(100), paid = repair(100), cancelled = repair(100);
    for (const auto& job : {paid, cancelled}) shop->issueInvoice(job);
    shop->addPayment(paid, {.amount = 100, .method = "Card"});
    shop->setStatus(cancelled, JobStatus::cancelled);
    const Ref<Job> dropped = repair(10);
    shop->setStatus(dropped, JobStatus::cancelled);
    const Ref<Sale> sale = shop->createSale({{.description = "Case", .qty = 3, .unitPrice = 20}}, "Card");
    const Ref<GiftCard> old = shop->sellGiftCard("Cash", 50);
    shop.change(old).expires = shop.now;
    news();

    const auto credit = [&](const Ref<Job>& job, CreditRequest request) {
        return [&shop = *shop, job, request] { shop.creditJob(job, request); };
    };
    const auto refund = Settlement::refund, keep = Settlement::credit;
    const std::pair<QString, std::function<void()>> refusals[] = {
        {"No jobs", [&] { shop->issueCombinedInvoice(owner->id, {}); }},
        {paid->number + " already has an invoice",
         [&] {
             shop->issueCombinedInvoice(owner->id, {open, paid});
         }},
        {dropped->number + " is cancelled",
         [&] {
             shop->issueCombinedInvoice(owner->id, {open, dropped});
         }},
        {open->number + " is chosen twice",
         [&] {
             shop->issueCombinedInvoice(owner->id, {open, open});
         }},
        {"The job has no invoice", credit(open, {.amount = 1, .reason = "x"})},
        {"The job is cancelled", credit(cancelled, {.amount = 1, .reason = "x"})},
        {"A credit note needs a reason", credit(paid, {.amount = 1, .reason = " "})},
        {"Nothing to credit", credit(paid, {.lines = {{0, 0}}, .reason = "x"})},
        {"No line 4", credit(paid, {.lines = {{4, 1}}, .reason = "x"})},
        {"More than is left on line 0", credit(paid, {.lines = {{0, 1.5}}, .reason = "x"})},
        {"More than is left on the invoice", credit(paid, {.amount = 101, .reason = "x"})},
        {"Say whether the money is refunded or kept as credit", credit(paid, {.amount = 1, .reason = "x"})},
        {"No gift card to refund to",
         credit(paid, {.amount = 1, .reason = "x", .settlement = refund, .refundMethod = "Gift card"})},
        {"More than is left on the sale", [&] { shop->creditSale(sale, {.amount = 61, .reason = "x"}); }},
        {"No customer to keep the credit for",
         [&] { shop->creditSale(sale, {.amount = 1, .reason = "x", .settlement = keep}); }},
        {"Customer credit can't pay for this",
         [&] { shop->createSale({{.description = "Case", .qty = 1, .unitPrice = 20}}, "Customer credit"); }},
        {"Gift card can't pay for this", [&] { shop->sellGiftCard("Gift card", 20); }},
        {"A gift card needs an amount", [&] { shop->sellGiftCard("Cash", 0); }},
        {"No gift card with this code.", [&] { shop->payWithGiftCard(open, "ABCD-EFGH"); }},
        {"This gift card expired on " + fmtDate(shop.now) + ".",
         [&] { shop->payWithGiftCard(open, old->code); }},
    };
    const std::string before = shop->toJson();
    for (const auto& [message, action] : refusals) {
        SCOPED_TRACE(message.toStdString());
        try {
            action();
            ADD_FAILURE() << "was not refused";
        } catch (const Refusal& refusal) {
            EXPECT_EQ(refusal.message, message);
        }
    }

    TestMember away;
    shop->memberClient = &away;
    EXPECT_THROW(shop->issueCombinedInvoice(owner->id, {open}), MainUnavailable);
    EXPECT_THROW(shop->creditJob(paid, {.amount = 1, .reason = "x"}), MainUnavailable);
    EXPECT_THROW(shop->creditSale(sale, {.amount = 1, .reason = "x"}), MainUnavailable);
    EXPECT_THROW(shop->giveBack(paid, "Card"), MainUnavailable);
    EXPECT_THROW(shop->closeDay(shop.now, {}, ""), MainUnavailable);
    shop->memberClient = nullptr;
    EXPECT_EQ(shop->toJson(), before);
}
