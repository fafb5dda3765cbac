#include "data/edit.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"
#include "ui/shop/open.h"

TEST_F(ScreenTest, aDeviceIsBoughtInAndSoldOnWithTaxOnItsMarginAlone) {
    shop->settings.paymentMethods = QStringList{"Cash", "Card", "Gift card"};
    const QString seller = shop->upsertCustomer({.name = "Maja Holm", .phone = "+45 12345678"})->id;
    User& user = open(scroll(padded({28, 28, 28, 28}, usedDevices())));
    expectEveryoneCanUse(*window);
    user.click("Buy in a device");
    user.fill("Name", "M. Holm");
    user.fill("Phone", "4512 34 56 78");
    user.fill("ID checked", "Passport 7");
    user.fill("Model", "iPhone 13");
    user.fill("Price paid (DKK)", "300");
    user.fill("Selling price (optional)", "450");
    expectEveryoneCanUse(*window);
    user.screenshot("buy-in");
    user.click("Next: signature");
    user.waitToSee("I own this device, may sell it, and accept 300,00 kr. for it.");
    EXPECT_EQ(shop->devices.size(), 0u); // nothing stands before it is signed
    user.draw("signature-pad", {{0.2, 0.5}, {0.5, 0.3}, {0.8, 0.6}});
    user.click("Done");
    user.waitToSee("iPhone 13 bought in for 300,00 kr.");
    ASSERT_EQ(shop->usedDevices.size(), 1u);
    EXPECT_EQ(shop->usedDevices[0]->sellerId, seller);

    user.click("Sell");
    EXPECT_EQ(user.valueOf("Price (DKK)"), "450");
    const auto sell = [&] { user.press(Qt::Key_Return); };
    sell();
    user.waitToSee("Paid · 450,00 kr.");
    ASSERT_EQ(shop->sales.size(), 1u);
    EXPECT_EQ(shop->sales[0]->totals().tax, 0);
    user.click("Done");
    user.screenshot("used-devices");

    // Refunded, it can be sold again.
    edit([](AppStore& s) {
        s.creditSale(s.sales[0], {.lines = {{0, 1}}, .reason = "Regret", .settlement = Settlement::refund});
    });
    user.click("Sell");
    const auto elsewhere = [](AppStore& s) { s.sellUsedDevice(s.usedDevices[0], "Card", 400); };
    edit(elsewhere); // on another computer, meanwhile
    sell();
    user.waitToSee("This device is already sold");
    EXPECT_EQ(shop->sales.size(), 2u);
}
