#include "data/job_warnings.h"
#include "models/format.h"
#include "support/shop.h"

#include <gtest/gtest.h>

namespace {

struct JobWarningsTest : testing::Test {
    TestShop shop; // 25 % tax in the prices
    Ref<Job> job = [this] {
        const auto owner = shop.addCustomer("Mette");
        return shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken");
    }();
    void add(double price, double cost) {
        shop->addLine(job, {.description = "Part", .qty = 1, .unitPrice = price, .unitCost = cost});
    }
    std::vector<WarningKind> kinds() {
        std::vector<WarningKind> all;
        for (const auto& one : jobWarnings(*shop->stored(job), *shop)) all.push_back(one.kind);
        return all;
    }
};

} // namespace

TEST_F(JobWarningsTest, aDepositIsAWholeAmountOfALargeJob) {
    auto& settings = shop->settings;
    settings.depositAbove = 1250, settings.depositPercent = 20;
    add(1250, 0);
    EXPECT_EQ(depositFor(*shop->stored(job), settings), 250);
    add(5, 0), settings.depositPercent = 10; // 125.5
    EXPECT_EQ(depositFor(*shop->stored(job), settings), 126);
    settings.depositAbove = 1255.01;
    EXPECT_FALSE(depositFor(*shop->stored(job), settings));
    settings.depositAbove = 100;
    EXPECT_EQ(kinds(), std::vector{WarningKind::deposit});
    shop.change(job).invoiceNumber = "F-1";
    EXPECT_FALSE(depositFor(*shop->stored(job), settings));
}

TEST_F(JobWarningsTest, pricesAreComparedBeforeTax) {
    add(100, 80); // exactly at cost
    EXPECT_TRUE(kinds().empty());
    add(100, 85);
    const auto all = jobWarnings(*shop->stored(job), *shop);
    ASSERT_EQ(all.size(), 1u);
    EXPECT_TRUE(all[0].text.contains(fmtMoney(80)) && all[0].text.contains(fmtMoney(85)));
    shop->settings.minMarginPercent = 12.5;
    EXPECT_EQ(kinds(), (std::vector{WarningKind::belowCost, WarningKind::lowMargin}));
    shop.change(job).taxRate = -100; // no division by zero
    kinds();
}

TEST_F(JobWarningsTest, anOpenJobTellsOfTheEarlierOne) {
    const auto earlier = shop->createJob(job->customerId, job->deviceId, "Before");
    shop.change(job).warrantyOfJobId = earlier->id;
    EXPECT_EQ(kinds(), std::vector{WarningKind::warrantyReturn});
    shop.change(job).status = JobStatus::collected;
    EXPECT_TRUE(kinds().empty());
}
