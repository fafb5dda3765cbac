#include "models/fields.h"
#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

using enum JobStatus;
using testing::ElementsAre;
using testing::HasSubstr;

QStringList notesOf(const Job& job) {
    QStringList texts;
    for (const NoteEntry& note : job.notes) texts << note.text;
    return texts;
}

Payment payment(double amount) {
    Payment paid;
    paid.amount = amount;
    paid.method = "Card";
    return paid;
}

// A job's whole way, told step by step. With replaced records, each step is done with the copy of the job
// that a screen still holds from before.
class JobsLife : public testing::TestWithParam<bool> {
protected:
    struct Step {
        const char* what;
        std::function<void(const Ref<Job>&)> act;
        JobStatus status;
        int stock;
        double gross, balance;
    };

    void carry(const Ref<Job>& job, const std::vector<Step>& steps) {
        for (const Step& step : steps) {
            SCOPED_TRACE(step.what);
            const Ref<Job> held = shop->job(job->id);
            if (GetParam()) shop.replaceRecords();
            shop.now = shop.now + std::chrono::minutes(1);
            step.act(held);
            const Ref<Job> now = shop->job(job->id);
            EXPECT_EQ(nameOf(now->status), nameOf(step.status));
            EXPECT_EQ(shop->item(screen->id)->stock, step.stock);
            EXPECT_DOUBLE_EQ(now->totals(shop->settings).gross, step.gross);
            EXPECT_NEAR(now->balance(shop->settings), step.balance, 1e-9);
            EXPECT_EQ(now->updatedAt, shop.now);
        }
    }
    void changeQty(const Ref<Job>& held, double qty) {
        LineItem edited = held->lineItems[0];
        edited.qty = qty;
        shop->changeLine(held, held->lineItems[0], edited);
    }

    TestShop shop;
    Ref<Customer> customer = shop.addCustomer("Maja Holm");
    Ref<Device> phone = shop.addDevice(customer, DeviceType::phone, "AB-12345");
    Ref<PriceItem> screen = shop.addPart("Screen", 1000, 5);
    LineItem labour{.description = "Labour", .qty = 1, .unitPrice = 500, .isPart = false};
};
INSTANTIATE_TEST_SUITE_P(, JobsLife, testing::Values(false, true),
                         [](const auto& run) { return run.param ? "OverReplacedRecords" : "Alone"; });

TEST_P(JobsLife, FromCheckInToCollection) {
    AppStore& s = *shop;
    const Ref<Job> job = s.createJob(customer->id, phone->id, "Broken screen");
    EXPECT_EQ(job->checks.size(), 23);
    carry(job, {
                   {"part", [&](auto& j) { s.addItemToJob(j, screen); }, intake, 4, 1000, 1000},
                   {"labour", [&](auto& j) { s.addLine(j, labour); }, intake, 4, 1500, 1500},
                   {"three screens", [&](auto& j) { changeQty(j, 3); }, intake, 2, 3500, 3500},
                   {"two screens", [&](auto& j) { changeQty(j, 2); }, intake, 3, 2500, 2500},
                   {"none", [&](auto& j) { s.removeLine(j, j->lineItems[0]); }, intake, 5, 500, 500},
                   {"undone",
                    [&](auto& j) {
                        s.restoreLine(
                            j, {.description = "Screen", .qty = 2, .unitPrice = 1000, .itemId = screen->id},
                            9);
                    },
                    intake, 3, 2500, 2500},
                   {"quote", [&](auto& j) { s.markQuoteSent(j); }, awaitingApproval, 3, 2500, 2500},
                   {"accepted", [&](auto& j) { s.approveQuote(j); }, repairing, 3, 2500, 2500},
                   {"cancelled", [&](auto& j) { s.setStatus(j, cancelled); }, cancelled, 5, 2500, 2500},
                   {"resumed", [&](auto& j) { s.setStatus(j, repairing); }, repairing, 3, 2500, 2500},
                   {"ready", [&](auto& j) { s.setStatus(j, ready); }, ready, 3, 2500, 2500},
                   {"collected", [&](auto& j) { s.handOver(j, payment(2000)); }, collected, 3, 2500, 500},
               });
    const Ref<Job> now = s.job(job->id);
    EXPECT_TRUE(now->invoiceNumber);
    EXPECT_EQ(now->completedAt, shop.now);
    EXPECT_EQ(now->lineItems.last().description, "Screen");
    EXPECT_EQ(s.jobs.size(), 1u);
    EXPECT_EQ(notesOf(*now).last(), "Status changed to Collected");
    EXPECT_THAT(notesOf(*now).join('\n').toStdString(), HasSubstr("Handed over with 500"));
}

TEST_P(JobsLife, ADeclinedQuoteGivesThePartsBackAndChargesTheDiagnosis) {
    AppStore& s = *shop;
    s.settings.diagnosisFee = 250;
    s.settings.returnShippingFee = 60;
    const Ref<Job> job = s.createJob(customer->id, phone->id, "Dead");
    carry(job, {
                   {"part", [&](auto& j) { s.addItemToJob(j, screen); }, intake, 4, 1000, 1000},
                   {"declined", [&](auto& j) { s.declineQuote(j, true); }, ready, 5, 250, 250},
                   {"by post", [&](auto& j) { s.markByPost(j, " Street 1 ", "77"); }, ready, 5, 310, 310},
                   {"said again", [&](auto& j) { s.markByPost(j, "Street 1", "77"); }, ready, 5, 310, 310},
                   {"sent back", [&](auto& j) { s.shipBack(j, payment(310), " 88 "); }, collected, 5, 310, 0},
               });
    const Ref<Job> now = s.job(job->id);
    EXPECT_EQ(now->declinedLines.size(), 1);
    EXPECT_FALSE(now->approved);
    EXPECT_EQ(now->returnAddress, "Street 1");
    EXPECT_TRUE(notesOf(*now).contains("Sent back by post: 88"));
}

class Jobs : public testing::Test {
protected:
    Ref<Job> jobWithPart(JobStatus status) {
        const Ref<Job> job = shop->createJob(customer->id, phone->id, "");
        shop->addItemToJob(job, part);
        shop->setStatus(job, status);
        return shop->stored(job);
    }

    int stockNow() { return shop->stored(part)->stock; }

    TestShop shop;
    Ref<Customer> customer = shop.addCustomer("Maja Holm");
    Ref<Device> phone = shop.addDevice(customer, DeviceType::phone, "ab-12 345");
    Ref<PriceItem> part = shop.addPart("Battery", 100, 5);
};

TEST_F(Jobs, AStatusSetAgainChangesNothing) {
    const Ref<Job> job = jobWithPart(repairing);
    const std::string before = writeRecord(*job);
    const size_t logged = shop->activity.size();
    shop.now = shop.now + std::chrono::hours(1);
    shop->setStatus(job, repairing);
    EXPECT_EQ(writeRecord(*shop->stored(job)), before);
    EXPECT_EQ(shop->activity.size(), logged);
}

TEST_F(Jobs, TheUnlockCodeGoesWhenTheJobEnds) {
    Ref<Job> job = jobWithPart(ready);
    shop.change(job).unlockCode = "1234";
    shop->setStatus(job, collected);
    job = shop->stored(job);
    EXPECT_FALSE(job->hasUnlockSecret());
    EXPECT_EQ(notesOf(*job).mid(job->notes.size() - 2),
              QStringList({"Unlock code deleted", "Status changed to Collected"}));
}

TEST_F(Jobs, LinesOfAnInvoicedJobStay) {
    const Ref<Job> job = jobWithPart(ready);
    shop->settings.returnShippingFee = 60;
    shop->issueInvoice(job);
    const LineItem line = job->lineItems[0];
    EXPECT_FALSE(shop->addLine(job, line));
    EXPECT_FALSE(shop->addItemToJob(job, part));
    shop->removeLine(job, line);
    shop->restoreLine(job, line, 0);
    shop->changeLine(job, line, {.description = line.description, .qty = 3, .itemId = line.itemId});
    shop->addCallout(job, true, 10);
    shop->declineQuote(job, true);
    shop->markByPost(job, "Street 1", "");
    EXPECT_EQ(shop->stored(job)->lineItems.size(), 1);
    EXPECT_EQ(stockNow(), 4);
    EXPECT_FALSE(shop->deleteJob(job));
}

TEST_F(Jobs, WhatACreditNoteRestockedIsNotReturnedAgain) {
    const Ref<Job> job = jobWithPart(ready);
    LineItem three = job->lineItems[0];
    three.qty = 3;
    shop->changeLine(job, job->lineItems[0], three);
    CreditNote note;
    note.originalNumber = shop->issueInvoice(job);
    note.lines = {{.qty = 1, .itemId = part->id, .source = 0, .restock = true}};
    shop.change(job).creditNotes = {note};
    shop.change(part).stock = 3; // of five: two are used for good
    shop->setStatus(job, cancelled);
    EXPECT_EQ(stockNow(), 5);
    shop->setStatus(job, ready);
    EXPECT_EQ(stockNow(), 3);
}

TEST_F(Jobs, DeletingGivesPartsBackThatAreNotBuiltIn) {
    const std::pair<JobStatus, int> cases[]{{intake, 5}, {repairing, 5}, {cancelled, 5}, {ready, 4}};
    for (const auto& [status, stock] : cases) {
        shop.change(part).stock = 5;
        EXPECT_TRUE(shop->deleteJob(jobWithPart(status)));
        EXPECT_EQ(stockNow(), stock) << nameOf(status);
    }
    EXPECT_TRUE(shop->jobs.empty());
}

TEST_F(Jobs, WithoutTheMainComputerNothingIsHandedOverUnpaid) {
    const Ref<Job> job = jobWithPart(ready);
    TestMember member;
    shop->memberClient = &member;
    const std::string before = writeRecord(*job);
    EXPECT_THROW(shop->handOver(job, payment(90)), MainUnavailable);
    EXPECT_THROW(shop->shipBack(job, {}, "88"), MainUnavailable);
    EXPECT_EQ(writeRecord(*shop->stored(job)), before);
    shop->handOver(job, payment(100));
    EXPECT_EQ(shop->stored(job)->status, collected);
}

TEST_F(Jobs, AJobIsInvoicedAtTheHandOverWhenItIsAboutMoney) {
    const struct {
        const char* what;
        std::optional<double> price, paid;
        bool invoiced;
    } cases[]{
        {"no lines", {}, {}, false},
        {"free of charge", 0, {}, false},
        {"nothing paid yet", 100, {}, true},
        {"paid", 100, 100, true},
    };
    for (const auto& [what, price, paid, invoiced] : cases) {
        const Ref<Job> job = shop->createJob(customer->id, phone->id, "");
        if (price) shop->addLine(job, {.description = "Labour", .qty = 1, .unitPrice = *price});
        shop->handOver(job, paid ? std::optional(payment(*paid)) : std::nullopt);
        EXPECT_EQ(shop->stored(job)->invoiceNumber.has_value(), invoiced) << what;
    }
}

TEST_F(Jobs, ADeviceComesBackUnderWarranty) {
    const Ref<Job> first = jobWithPart(collected);
    shop.change(first).warrantyDays = 30;
    EXPECT_EQ(shop->warrantyEnd(first), Time::local(2026, 4, 4));
    // The same phone, now another customer's and written differently.
    const Ref<Device> again = shop.addDevice(shop.addCustomer("Ida"), DeviceType::phone, "AB12345");
    const Ref<Device> other = shop.addDevice(customer, DeviceType::phone, "AB1");

    shop.now = Time::local(2026, 4, 3, 23);
    const Ref<Job> second = shop->createJob(customer->id, again->id, "");
    EXPECT_EQ(second->warrantyOfJobId, first->id);
    EXPECT_EQ(second->notes.size(), 2);
    EXPECT_FALSE(shop->createJob(customer->id, other->id, "")->warrantyOfJobId);

    shop.now = Time::local(2026, 4, 4);
    EXPECT_FALSE(shop->warrantyJobFor(again->id));
}

TEST_F(Jobs, JobsWithoutADeviceShareNoWarranty) {
    shop->setStatus(shop->createJob(customer->id, "", ""), collected);
    EXPECT_FALSE(shop->createJob(customer->id, "", "")->warrantyOfJobId);
}

TEST_F(Jobs, PricesAreTakenOverOnTheJobsOwnTerms) {
    const struct {
        bool shopIncludesTax, jobIncludesTax;
        double listed, taken;
    } cases[]{
        {true, true, 125, 125}, {true, false, 125, 100}, {false, true, 100, 125}, {false, true, 0.1, 0.13}};
    const Ref<Job> job = jobWithPart(intake);
    for (const auto& [shopIncludes, jobIncludes, listed, taken] : cases) {
        shop->settings.pricesIncludeTax = shopIncludes;
        shop.change(job).pricesIncludeTax = jobIncludes;
        EXPECT_DOUBLE_EQ(shop->priceForJob(job, listed), taken);
    }
    shop.change(part).price = 100; // 125 in this job
    const auto at = [&](double price) { return LineItem{.qty = 1, .unitPrice = price, .itemId = part->id}; };
    EXPECT_FALSE(shop->isDiscount(job, at(124.997)));
    EXPECT_TRUE(shop->isDiscount(job, at(124.99)));
}

TEST_F(Jobs, ACalloutIsChargedByDistance) {
    Ref<Job> job = shop->createJob(customer->id, phone->id, "");
    shop->settings.mileageRate = 0.5;
    shop->addCallout(job, true, 12); // no fee is set
    job = shop->stored(job);
    ASSERT_EQ(job->lineItems.size(), 1);
    EXPECT_EQ(job->lineItems[0].description, "Travel (12 km)");
    EXPECT_DOUBLE_EQ(job->lineSum(), 6);
}

} // namespace
