#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/shared/scan_code.h"
#include "ui/shop/open.h"
#include "ui/stock/item_dialog.h"
#include "ui/stock/price_list_page.h"

namespace {

class PriceList : public ScreenTest {
protected:
    PriceList() {
        shop->upsertItem({.kind = ItemKind::service, .name = "Diagnosis", .price = 299, .stock = 5});
        battery = add({.name = "Battery iPhone 13",
                       .sku = "BAT-IP13",
                       .barcode = "5712345678909",
                       .location = "C1",
                       .price = 299,
                       .cost = 124,
                       .stock = 7,
                       .minStock = 3,
                       .supplier = "Fjordline"});
        cable = add({.name = "cable", .price = 149, .cost = 20, .stock = -2});
    }
    Ref<PriceItem> add(PriceItem item) { return shop->upsertItem(std::move(item)); }
    Ref<PriceItem> now(const Ref<PriceItem>& item) { return shop->item(item->id); }
    void signInWithoutRights() {
        shop->settings.staff["Anna"] = {.pinHash = "set", .owner = true};
        shop->settings.staff["Bo"] = {};
        shop->settings.staff["Bo"].permissions.clear();
        shop->settings.staffLock = true;
        shop->signedIn = "Bo";
    }
    Ref<PriceItem> battery, cable;
};

} // namespace

TEST_F(PriceList, ShowsSearchesAndFilters) {
    User& anna = open(view<PriceListPage>());
    anna.waitToSee("3 services and parts · stock value 868,00 kr.");
    expectEveryoneCanUse(*window);
    anna.screenshot("price-list");
    anna.click("Low stock (1)");
    anna.waitUntilGone("Diagnosis");
    EXPECT_TRUE(anna.sees("-2 in stock"));
    EXPECT_FALSE(anna.sees("Battery iPhone 13"));
    anna.click("All");
    anna.fill("price-list-search", "c1");
    anna.waitUntilGone("cable");
    EXPECT_TRUE(anna.sees("Battery iPhone 13"));
    anna.fill("price-list-search", "nothing like it");
    anna.waitToSee("Nothing here");
    anna.click("Price tags");
    anna.waitToSee("Nothing to print.");
}

TEST_F(PriceList, AnOpenArticleNeverUndoesASale) {
    User& anna = open(view<PriceListPage>());
    anna.click("Battery iPhone 13");
    anna.waitToSee("Edit item");
    expectEveryoneCanUse(*window);
    anna.screenshot("price-item");
    anna.fill("Price incl. VAT (DKK)", "349,50");
    shop->createSale({{.description = "Battery", .qty = 2, .unitPrice = 299, .itemId = battery->id}}, "Card");
    anna.click("Save");
    anna.waitUntilGone("Edit item");
    EXPECT_EQ(now(battery)->price, 349.5);
    EXPECT_EQ(now(battery)->stock, 5);
    EXPECT_EQ(now(battery)->cost, 124);

    anna.click("Battery iPhone 13");
    anna.fill("In stock", "-2,5");
    anna.click("Service");
    anna.click("Save");
    anna.waitUntilGone("Edit item");
    EXPECT_EQ(now(battery)->stock, -3);
    EXPECT_EQ(now(battery)->supplier, "Fjordline");
    EXPECT_EQ(now(battery)->cost, 0);
    EXPECT_FALSE(now(battery)->trackStock);

    anna.click("cable");
    anna.click("Delete");
    anna.waitToSee("Jobs that already use it keep their lines.");
    anna.press(Qt::Key_Escape);
    anna.waitUntilGone("Jobs that already use it keep their lines.");
    EXPECT_TRUE(now(cable));
}

TEST_F(PriceList, ANewArticleBeginsAsAService) {
    User& anna = open(view<PriceListPage>());
    anna.click("New item");
    anna.waitToSee("New price list item");
    EXPECT_FALSE(anna.sees("Track stock"));
    anna.press(Qt::Key_Return);
    anna.waitToSee("Required");
    anna.type("Glass");
    anna.click("Part");
    anna.waitToSee("Track stock");
    EXPECT_EQ(anna.valueOf("Warn at or below"), "1");
    anna.press(Qt::Key_Return);
    anna.click("Save");
    anna.waitUntilGone("New price list item");
    EXPECT_EQ(shop->items.back()->name, "Glass");
    EXPECT_TRUE(shop->items.back()->stocked());
}

TEST_F(PriceList, WhatIsCountedTakesThePlaceOfTheStock) {
    User& anna = open(view<PriceListPage>());
    anna.click("Stocktake");
    anna.waitToSee("BAT-IP13 · C1 · 7 in stock");
    EXPECT_FALSE(anna.find("Diagnosis") && anna.sees("5 in stock"));
    expectEveryoneCanUse(*window);
    anna.type("BAT-IP13\nUNKNOWN\nBAT-IP13\n"); // a hand scanner
    anna.waitToSee("Save 1 change");
    EXPECT_EQ(anna.valueOf("count-" + battery->id), "2");
    anna.fill("count-" + battery->id, "7");
    EXPECT_FALSE(anna.sees("Save 1 change"));
    anna.fill("count-" + battery->id, "6");
    anna.press(Qt::Key_Return);   // on to the next line
    anna.type("5712345678909\n"); // scanned in place of a number
    EXPECT_EQ(anna.valueOf("count-" + battery->id), "7");
    EXPECT_EQ(anna.valueOf("count-" + cable->id), "");
    anna.fill("count-" + battery->id, "6");
    anna.press(Qt::Key_Return);
    anna.type("4");
    anna.waitToSee("Save 2 changes");
    anna.screenshot("stocktake");
    anna.fill("count-" + battery->id, "4");
    anna.press(Qt::Key_Return);
    anna.type("5712345678909\n"); // scanned over the number of the next line
    EXPECT_EQ(anna.valueOf("count-" + battery->id), "5");
    EXPECT_EQ(anna.valueOf("count-" + cable->id), "4");
    anna.fill("count-" + cable->id, "7");
    anna.click("count-" + battery->id);
    anna.click("count-" + cable->id); // and back to it, without having typed elsewhere
    anna.press(QKeySequence::SelectAll);
    anna.type("5712345678909\n");
    EXPECT_EQ(anna.valueOf("count-" + cable->id), "7");
    for (const char* wrong : {"3,5", "four"}) {
        anna.fill("count-" + cable->id, wrong);
        anna.fill("stocktake-search", "batt");
        anna.click("Save 2 changes");
        anna.waitToSee("Type a whole number");
        EXPECT_EQ(now(battery)->stock, 7);
        EXPECT_EQ(anna.valueOf("stocktake-search"), "");
    }
    anna.fill("count-" + cable->id, "4,0");
    EXPECT_FALSE(anna.sees("Type a whole number"));
    anna.fill("stocktake-search", "batt");
    anna.waitToSee("Save 2 changes");
    anna.press(Qt::Key_Escape);
    anna.waitToSee("Discard what you typed?");
    anna.press(Qt::Key_Escape);
    anna.waitUntilGone("Discard what you typed?");
    anna.click("Save 2 changes");
    anna.waitUntilGone("Save 2 changes");
    EXPECT_EQ(now(battery)->stock, 6);
    EXPECT_EQ(now(cable)->stock, 4);
}

TEST_F(PriceList, AWrongCountFarDownTheListComesIntoView) {
    for (int i = 10; i < 67; ++i) add({.name = QString("Screen %1").arg(i)});
    User& anna = open(view<PriceListPage>());
    anna.click("Stocktake");
    anna.type("Screen 66\n3,5");
    anna.fill("stocktake-search", "cable");
    anna.click("Save 1 change");
    anna.waitToSee("Type a whole number");
    anna.type("3");
    anna.click("Save 1 change");
    EXPECT_EQ(shop->items.back()->stock, 3);
}

TEST_F(PriceList, WithoutTheRightToPricesItCanOnlyBeReadAndPrinted) {
    signInWithoutRights();
    User& bo = open(view<PriceListPage>());
    bo.waitToSee("Price tags");
    EXPECT_FALSE(bo.sees("Stocktake") || bo.sees("Import stock") || bo.sees("New item"));
    bo.click("Battery iPhone 13");
    bo.waitToSee("This needs the permission");
    EXPECT_FALSE(bo.sees("Edit item"));
}

TEST_F(PriceList, WhoeverFindsAnArticleOpenNeedsTheRightToo) {
    User& bo = open(view<PriceListPage>());
    bo.click("Battery iPhone 13");
    bo.fill("Price incl. VAT (DKK)", "1");
    signInWithoutRights();
    bo.click("Save");
    bo.waitToSee("This needs the permission");
    EXPECT_EQ(now(battery)->price, 299);
}
