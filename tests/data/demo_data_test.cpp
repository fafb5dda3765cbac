/*
 * Tests the sample data from loading to removal, and the two ways of erasing a shop. Most checks
 * reduce the shop to a map of list sizes and stock and compare it before and after, which shows at
 * once whether anything real was lost or anything of the sample was left. Removal has to tell the
 * sample's records from those made later, and keep the ones that real records point to.
 */
#include "data/demo_data.h"
#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

// How many of each record the shop has, its stock and its next numbers.
std::map<std::string, int> figuresOf(const AppStore& shop) {
    // An item without a SKU is counted under "stock of " alone, and items that share a SKU share
    // one figure, the last one's.
    std::map<std::string, int> figures;
    ShopData::eachList(shop, [&](const char* key, const auto& list) { figures[key] = int(list.size()); });
    for (const auto& item : shop.items) figures["stock of " + item->sku.toStdString()] = item->stock;
    // The log grows with the work done in the shop, so it would spoil a comparison of before and
    // after.
    figures.erase("activity");
    return figures;
}

TEST(SampleData, IsBelievableInEveryCurrency) {
    struct Case {
        const char* country;
        double goal, fee, healthCheck, rent, change;
    };
    // The amounts do not follow one exact rate: from DE to DK the fee grows 7.5 times (40 to 300),
    // the goal about 7.7 times (1500 to 11500). Each one is therefore listed.
    const Case cases[] = {
        {"DE", 1500, 40, 53, 650, 5}, {"DK", 11500, 300, 400, 4900, 38}, {"GB", 1300, 34, 45, 555, 4}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.country);
        TestShop shop;
        // Comes before loading, because the sample's amounts depend on the settings.
        shop->settings.applyPreset(*presetFor(c.country));
        shop->log("Opened");
        loadDemoData(*shop);
        EXPECT_EQ(shop->settings.monthlyGoal, c.goal);
        EXPECT_EQ(shop->items[0]->price, c.fee);
        EXPECT_EQ(shop->jobs[0]->lineItems[0].unitPrice, c.healthCheck);
        EXPECT_EQ(shop->purchases[1]->lines[0].unitPrice, c.rent);
        EXPECT_EQ(*shop->sales[1]->tendered - shop->sales[1]->lines[0].unitPrice, c.change);
        // Only "Opened" is there: loading leaves no entries of its own in the log.
        EXPECT_EQ(shop->activity.size(), 1u);
    }
}

TEST(SampleData, ShowsJobsAtEveryStage) {
    TestShop shop;
    loadDemoData(*shop);
    struct Expected {
        const char* title;
        JobStatus status;
        int steps, done, answered;
        PayState paid;
    };
    // In the order of the shop's jobs. A check counts as answered with any status but notTested,
    // so a failed one counts too.
    const Expected expected[] = {
        {"Diagnostics only", JobStatus::collected, 0, 0, 19, PayState::paid},
        {"Thermal service + SSD upgrade", JobStatus::ready, 12, 12, 19, PayState::unpaid},
        {"Battery replacement", JobStatus::repairing, 7, 3, 12, PayState::none},
        {"Amplifier service (recap and bias)", JobStatus::awaitingApproval, 9, 0, 7, PayState::none},
        {"", JobStatus::diagnosing, 0, 0, 3, PayState::none},
    };
    // Stops here if the number differs, since the loop uses one index for both lists.
    ASSERT_EQ(shop->jobs.size(), std::size(expected));
    for (size_t i = 0; i < shop->jobs.size(); ++i) {
        const Job& job = *shop->jobs[i];
        SCOPED_TRACE(expected[i].title);
        EXPECT_EQ(job.repairTitle, expected[i].title);
        EXPECT_EQ(nameOf(job.status), nameOf(expected[i].status));
        EXPECT_EQ(job.steps.size(), expected[i].steps);
        EXPECT_EQ(std::ranges::count(job.steps, true, &RepairStep::done), expected[i].done);
        EXPECT_EQ(
            std::ranges::count_if(job.checks, [](auto& c) { return c.status != CheckStatus::notTested; }),
            expected[i].answered);
        EXPECT_EQ(int(job.payState(shop->settings)), int(expected[i].paid));
    }
}

TEST(SampleData, LeavesAnEmptyShopWithItsPriceList) {
    TestShop shop;
    loadDemoData(*shop);
    EXPECT_TRUE(shop->hasDemoData());
    shop.replaceRecords();
    shop->removeDemoData();
    EXPECT_FALSE(shop->hasDemoData());
    std::map<std::string, int> left = figuresOf(*shop);
    // Without the zeros, what is left can be counted: one figure for the items and one for each
    // SKU in stock.
    std::erase_if(left, [](const auto& figure) { return figure.second == 0; });
    EXPECT_EQ(left["items"], 14);
    EXPECT_EQ(left["stock of CBL-USBC-1"], 25);
    EXPECT_EQ(left["stock of BAT-IP14P"], 3);
    EXPECT_EQ(left.size(), 1u + 8); // the crossfader is out of stock
    // Both numbers start at 1 again, as no real job or order has used them.
    EXPECT_EQ(shop->settings.nextOrderNumber + shop->settings.nextJobNumber, 2);
}

TEST(SampleData, GoesFromBetweenRealRecords) {
    TestShop shop;
    AppStore& s = *shop;
    const auto part = shop.addPart("Cable", 50, 10);
    const auto ida = shop.addCustomer("Ida");
    s.createJob(ida->id, shop.addDevice(ida, DeviceType::laptop)->id, "Slow");
    const auto before = figuresOf(s);
    loadDemoData(s);

    // The shop begins to work with the sample's people.
    const auto mia = s.customers[1], studio = s.customers[2], club = s.customers[3];
    const Ref<Device> sampleLaptop = s.devicesOf(studio->id)[0];
    s.createJob(mia->id, shop.addDevice(mia, DeviceType::tablet)->id, "Real");
    s.addAppointment(shop.now, studio->id, sampleLaptop->id, 30, "Real");
    s.createSale({{.qty = 1, .unitPrice = 50, .itemId = part->id}}, "Card", {.customerId = club->id});
    // And credits a part of a sample sale.
    const auto sampleSale = s.createSale({{.qty = 3, .unitPrice = 50, .itemId = part->id}}, "Card");
    // Marks the sale as the sample's, so it is removed although it sold a real part.
    s.settings.demoIds << sampleSale->id;
    s.creditSale(sampleSale,
                 {.lines = {{0, 1}}, .restock = {0}, .reason = "Returned", .settlement = Settlement::refund});

    const QStringList kept{ida->id, mia->id, studio->id, club->id};
    shop.replaceRecords();
    s.removeDemoData();
    auto expected = before;
    expected["customers"] += 3;
    expected["devices"] += 2; // mia's tablet, and the laptop of the appointment
    expected["jobs"] += 1;
    expected["appointments"] += 1;
    expected["sales"] += 1;
    // The real sale took 1. The sample sale took 3 and got 1 back, so its removal returns only the
    // other 2: -1 - 3 + 1 + 2 = -1. Returning all 3 would count the credited one twice.
    expected["stock of "] -= 1;
    EXPECT_EQ(figuresOf(s), expected);
    for (const QString& id : kept) EXPECT_TRUE(s.customer(id));
    EXPECT_TRUE(s.device(sampleLaptop->id));
    // A real job exists, so the numbering must not start over as it does in an emptied shop.
    EXPECT_GT(s.settings.nextJobNumber, 1);
}

TEST(Erasing, KeepsTheShopsSetUp) {
    TestShop shop;
    AppStore& s = *shop;
    loadDemoData(s);
    s.sellGiftCard("Card", 100);
    s.addAppointment(shop.now, s.customers[0]->id, {}, 30, "");
    const int stock = s.items[5]->stock;
    s.clearAll();
    auto left = figuresOf(s);
    EXPECT_EQ(left["items"], 14);
    EXPECT_EQ(left["giftCards"] + left["appointments"], 2);
    EXPECT_EQ(left["customers"] + left["jobs"] + left["sales"] + left["purchases"] + left["orders"], 0);
    // The items keep their stock, although the sales and purchases are gone.
    EXPECT_EQ(s.items[5]->stock, stock);
    EXPECT_EQ(s.settings.nextReceiptNumber, 1);
    EXPECT_EQ(s.settings.currency, "DKK");

    s.signedIn = "Anna";
    s.resetAll();
    for (const auto& [what, count] : figuresOf(s)) EXPECT_EQ(count, 0) << what;
    // clearAll kept the shop's DKK; resetAll goes back to the default currency and signs the user
    // out.
    EXPECT_EQ(s.settings.currency, "EUR");
    EXPECT_FALSE(s.signedIn);
}

TEST(Erasing, ChangesNothingWhileAnotherProgramHoldsTheData) {
    TestShop shop;
    loadDemoData(*shop);
    // The second store reads the folder, so the sample has to be on disk first.
    ASSERT_TRUE(finished(shop->flush()));
    const auto second = finished(AppStore::openIn(shop->folder()));
    ASSERT_TRUE(second->readOnly());
    const auto before = figuresOf(*second);
    EXPECT_EQ(before.at("jobs"), 5);
    // On a read-only store these two do nothing and do not throw; an error here would fail the
    // test.
    second->removeDemoData();
    second->clearAll();
    EXPECT_EQ(figuresOf(*second), before);
    EXPECT_TRUE(second->hasDemoData());
}

} // namespace
