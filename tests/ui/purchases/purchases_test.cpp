#include "support/everyone.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/purchases/purchases_page.h"
#include "ui/shared/picking.h"
#include "ui/shop/open.h"
#include "util/files.h"

#include <QDir>
#include <QFileInfo>

namespace {

class Purchases : public ScreenTest {
protected:
    Purchases() {
        screen = shop->upsertItem({.name = "Screen iPhone 13",
                                   .sku = "SCR-IP13",
                                   .cost = 600,
                                   .stock = 1,
                                   .minStock = 2,
                                   .supplier = "Fjordline Parts"});
        pickPriceItem = [this](std::optional<DeviceType>) { return picked(); };
        askForFiles = [this](FileQuestion) { return chosen(); };
    }
    ~Purchases() override { pickPriceItem = nullptr; }
    Task<std::optional<QString>> picked() { co_return screen->id; }
    Task<QStringList> chosen() { co_return QStringList(file); }

    Purchase& addPurchase(const QString& supplier, const QString& reference, double amount, Time at) {
        return shop.change(
            shop->savePurchase({.date = at,
                                .supplier = supplier,
                                .reference = reference,
                                .lines = {{.description = "Things", .qty = 1, .unitPrice = amount}},
                                .taxRate = 25,
                                .method = "Card"}));
    }
    int stock() { return shop->item(screen->id)->stock; }

    Ref<PriceItem> screen;
    QString file;
};

} // namespace

TEST_F(Purchases, AreListedAndSummedByPeriodAndSearch) {
    addPurchase("Vondel", "VP-1", 125, Time::local(2026, 3, 1));
    addPurchase("Nordkomp", "7719", 250, Time::local(2026, 2, 28, 23, 59));
    Purchase& abroad = addPurchase("", "", 100, Time::local(2026, 4, 1));
    abroad.currency = "EUR", abroad.rate = 7.5;
    User& anna = open(view<PurchasesPage>());
    anna.waitToSee("Vondel · VP-1");
    EXPECT_TRUE(anna.sees("100,00 kr."));
    EXPECT_FALSE(anna.sees("Nordkomp · 7719") || anna.sees("Unknown supplier"));
    expectEveryoneCanUse(*window);
    anna.click("All");
    anna.waitToSee("1.125,00 kr.");
    EXPECT_TRUE(anna.sees("Unknown supplier") && anna.sees("EUR 100,00"));
    anna.screenshot("purchases");
    anna.fill("purchases-search", "7719");
    anna.waitUntilGone("Vondel · VP-1");
    EXPECT_TRUE(anna.sees("200,00 kr."));
}

TEST_F(Purchases, MoveOnWithTheMonth) {
    addPurchase("Vondel", "VP-1", 125, Time::local(2026, 3, 1));
    shop.now = Time::local(2026, 3, 31, 23, 59, 59, 900'000);
    User& anna = open(view<PurchasesPage>());
    anna.waitToSee("Vondel · VP-1");
    shop.now = Time::local(2026, 4, 1, 0, 0, 0, 10'000);
    anna.waitUntilGone("Vondel · VP-1");
}

TEST_F(Purchases, AForeignInvoiceIsTypedIn) {
    User& anna = open(view<PurchasesPage>());
    anna.click("New purchase");
    anna.waitToSee("What was bought");
    expectEveryoneCanUse(*window);
    anna.type("Vondel Parts"); // the first field has the keyboard
    anna.press(Qt::Key_Return);
    anna.waitToSee("Enter the amount, or add the items on the receipt.");
    anna.click("Currency on the receipt");
    anna.type("EUR");
    anna.press(Qt::Key_Return);
    anna.waitToSee("The rate on your bank or card statement");
    anna.click("Add line");
    anna.waitToSee("Price per unit incl. VAT");
    anna.type("Display");
    anna.fill("Quantity", "2");
    anna.fill("Price per unit incl. VAT", "125");
    anna.fill("Into stock (price-list part)", "scr-ip");
    anna.waitToSee("SCR-IP13");
    anna.screenshot("line");
    anna.press(Qt::Key_Return); // takes the part
    anna.press(Qt::Key_Return); // saves the line
    anna.waitToSee("2 × 125,00 EUR · into stock: Screen iPhone 13");
    anna.click("Save");
    anna.waitToSee("Enter the exchange rate for EUR.");
    anna.type("0.912");
    anna.waitToSee("228,00 kr.");
    anna.screenshot("purchase");
    anna.press(Qt::Key_Return);
    anna.waitUntilGone("What was bought");
    ASSERT_EQ(shop->purchases.size(), 1u);
    EXPECT_EQ(shop->purchases[0]->supplier, "Vondel Parts");
    EXPECT_EQ(shop->purchases[0]->rate, 0.912);
    EXPECT_EQ(stock(), 3);
    EXPECT_EQ(shop->item(screen->id)->cost, 91.2);
}

TEST_F(Purchases, WhatIsSentBackLeavesTheShelf) {
    User& anna = open(view<PurchasesPage>());
    anna.click("New purchase");
    anna.click("From price list");
    anna.waitToSee("1 × 750,00 kr. · into stock: Screen iPhone 13");
    anna.click("Screen iPhone 13");
    anna.fill("Quantity", "-1");
    anna.press(Qt::Key_Return);
    anna.waitToSee("-1 × 750,00 kr. · into stock: Screen iPhone 13");
    anna.click("Save");
    anna.waitUntilGone("What was bought");
    EXPECT_EQ(stock(), 0);
    EXPECT_EQ(shop->purchases.at(0)->totals().gross, -750);
}

TEST_F(Purchases, AnOpenPurchaseKeepsItsRateAndWhatOthersChanged) {
    Purchase& booked = addPurchase("Hanoi", "1", 1000000, Time::now());
    booked.currency = "VND", booked.rate = 0.00053;
    Purchase elsewhere = booked;
    User& anna = open(view<PurchasesPage>());
    anna.click("Hanoi · 1");
    anna.waitToSee("What was bought");
    EXPECT_EQ(anna.valueOf("1 VND = ? DKK"), "0,00053");
    anna.fill("Notes", "Checked");
    elsewhere.reference = "2", elsewhere.rate = 0.00054;
    shop->savePurchase(elsewhere);
    anna.click("Save");
    anna.waitUntilGone("What was bought");
    ASSERT_EQ(shop->purchases.size(), 1u);
    EXPECT_EQ(shop->purchases[0]->rate, 0.00054);
    EXPECT_EQ(shop->purchases[0]->notes, "Checked");
    EXPECT_EQ(shop->purchases[0]->reference, "2");

    anna.click("New purchase");
    anna.fill("Supplier", " hanoi ");
    anna.fill("Receipt or invoice no.", "2");
    anna.fill("Total amount incl. VAT (DKK)", "5");
    anna.waitToSee("Possible duplicate: Hanoi on 05.03.2026, 540,00 kr.");
    anna.click("Save");
    anna.waitToSee("Already entered?");
    anna.press(Qt::Key_Escape);
    anna.waitUntilGone("Already entered?");
    EXPECT_EQ(shop->purchases.size(), 1u);
    EXPECT_EQ(anna.valueOf("Receipt or invoice no."), "2");
}

TEST_F(Purchases, AReceiptThatCannotBeKeptLosesNothing) {
    User& anna = open(view<PurchasesPage>());
    anna.click("New purchase");
    anna.fill("Total amount incl. VAT (DKK)", "80");
    file = shop.path("missing.pdf");
    anna.click("Attach receipt");
    anna.waitToSee("Could not add the receipt");
    file = shop.path("Receipt.PDF");
    writeFile(file, "%PDF-broken");
    anna.click("Attach receipt");
    anna.waitToSee("Replace file");

    const QString media = QFileInfo(shop->mediaFile("a.pdf")).path();
    QDir(media).removeRecursively();
    writeFile(media, "in the way");
    anna.click("Save");
    eventually([&] { return !shop->purchases.empty(); }, 300);
    EXPECT_TRUE(shop->purchases.empty());
    EXPECT_EQ(anna.valueOf("Total amount incl. VAT (DKK)"), "80");
    anna.screenshot("unsaved");
    QFile::remove(media);
    QDir().mkpath(media);
    anna.click("Save");
    anna.waitUntilGone("What was bought");
    ASSERT_EQ(shop->purchases.size(), 1u);
    ASSERT_TRUE(shop->purchases[0]->photo);
    EXPECT_EQ(readFile(shop->mediaFile(*shop->purchases[0]->photo)), "%PDF-broken");
}

TEST_F(Purchases, AReceiptIsReadOrSaysWhyNot) {
    shop->settings.aiKey = "key";
    file = shop.path("receipt.jpg");
    writeFile(file, "photo");
    TestWebServer::Answer answer{.status = 529};
    TestWebServer server([&](const auto&) { return answer; });
    User& anna = open(view<PurchasesPage>());
    anna.click("New purchase");
    anna.fill("Supplier", "Typed");
    anna.click("Attach receipt");
    anna.waitToSee("The AI service is busy. Try again in a moment.");
    EXPECT_EQ(anna.valueOf("Supplier"), "Typed");

    answer = {.body =
                  R"({"content": [{"type": "text", "text": "{\"supplier\": \"Vondel\", \"currency\": \"eur\",
        \"total\": 101, \"tax_rate\": 25, \"amounts_include_tax\": true,
        \"lines\": [{\"description\": \"OLED scr-ip13\", \"qty\": 1, \"unit_price\": 100}]}"}]})"};
    answer.body.replace('\n', ' ');
    anna.click("Read with AI");
    anna.waitToSee("1 × 100,00 EUR · into stock: Screen iPhone 13");
    EXPECT_EQ(anna.valueOf("Supplier"), "Vondel");
    EXPECT_TRUE(anna.sees("Enter the exchange rate for EUR."));
}

// Nobody touches the mouse. Somebody used to it presses five keys a second.
TEST_F(Purchases, AWholeForeignInvoiceIsTypedInUnderAMinuteByKeyboardAlone) {
    const auto battery = shop->upsertItem({.name = "Battery iPhone 13", .sku = "BAT-IP13"});
    User& anna = open(view<PurchasesPage>());
    int keys = 0;
    const auto press = [&](Qt::Key key, int times = 1) {
        for (; times > 0; --times, ++keys) anna.press(key);
    };
    const auto type = [&](const QString& text) {
        anna.type(text);
        keys += int(text.size());
    };
    const auto goTo = [&](const QString& what) {
        for (int i = 0; !anna.focused().contains(what); ++i) {
            ASSERT_LT(i, 12) << what.toStdString() << " isn't reached, but " << anna.focused().toStdString();
            press(anna.focused() == "From price list" ? Qt::Key_Right : Qt::Key_Tab); // they are neighbours
        }
    };
    const auto addLine = [&](const QString& qty, const QString& price, const QString& words,
                             const QString& part) {
        goTo("Add line");
        press(Qt::Key_Return);
        anna.waitToSee("Price per unit incl. VAT");
        type(words);
        press(Qt::Key_Tab);
        type(qty);
        press(Qt::Key_Tab);
        type(price);
        if (!part.isEmpty()) {
            press(Qt::Key_Tab);
            type(part);
            press(Qt::Key_Return); // takes the part
        }
        press(Qt::Key_Return);
        anna.waitUntilGone("Price per unit incl. VAT");
    };
    goTo("New purchase");
    press(Qt::Key_Return);
    anna.waitToSee("What was bought");
    type("Vondel Parts");
    goTo("Receipt or invoice no.");
    type("VP-260318");
    goTo("Currency on the receipt");
    press(Qt::Key_Return);
    type("EUR");
    press(Qt::Key_Return);
    anna.waitToSee("The rate on your bank or card statement");
    goTo("1 EUR = ? DKK");
    type("7,461");
    addLine("3", "84", "", "scr");
    addLine("5", "18,5", "", "bat");
    addLine("1", "12", "Shipping", "");
    anna.waitToSee("2.659,85 kr.");
    goTo("Save");
    press(Qt::Key_Return);
    anna.waitUntilGone("What was bought");
    EXPECT_LT(keys, 60 * 5);
    ASSERT_EQ(shop->purchases.size(), 1u);
    const Purchase& booked = *shop->purchases[0];
    EXPECT_EQ(booked.reference, "VP-260318");
    EXPECT_EQ(booked.rate, 7.461);
    EXPECT_EQ(booked.totals().gross, 356.5);
    EXPECT_EQ(stock(), 4);
    EXPECT_EQ(shop->item(battery->id)->stock, 5);
    EXPECT_EQ(shop->item(battery->id)->cost, 110.42);
}

TEST_F(Purchases, AHugeReceiptAndAServerThatNeverAnswersHoldNobodyUp) {
    shop->settings.aiKey = "key";
    file = shop.path("receipt.jpg");
    writeFile(file, QByteArray(40 << 20, 'x'));
    auto server = std::make_optional<TestWebServer>([](const auto&) { return std::nullopt; });
    User& anna = open(view<PurchasesPage>());
    anna.click("New purchase");
    anna.click("Attach receipt");
    anna.waitToSee("Reading…");
    anna.waitFor([&] { return !server->requests.isEmpty(); }, "the request");
    anna.fill("Supplier", "Vondel");
    anna.fill("Total amount incl. VAT (DKK)", "80");
    EXPECT_TRUE(anna.sees("64,00 kr."));
    server.reset();
    anna.waitToSee("No internet connection.");
    EXPECT_EQ(anna.valueOf("Supplier"), "Vondel");
    anna.click("Save");
    anna.waitUntilGone("What was bought");
    ASSERT_EQ(shop->purchases.size(), 1u);
    EXPECT_EQ(QFileInfo(shop->mediaFile(shop->purchases[0]->photo.value_or(""))).size(), 40 << 20);
}

TEST_F(Purchases, AnOrderGoesFromLowStockToTheShelf) {
    User& anna = open(view<PurchasesPage>());
    anna.click("Orders");
    anna.waitToSee("No orders yet");
    anna.click("Order 1 low item");
    anna.waitToSee("Order PO-2026-0001");
    expectEveryoneCanUse(*window);
    anna.screenshot("order");
    anna.click("More");
    anna.waitToSee("Expected total 2.400,00 kr.");
    anna.press(Qt::Key_Escape);
    anna.click("Discard");
    anna.waitUntilGone("Order PO-2026-0001");
    anna.screenshot("orders");
    EXPECT_EQ(shop->orders[0]->lines[0].qty, 3);

    shop->markOrderSent(shop->orders[0]);
    anna.click("PO-2026-0001 · Fjordline Parts");
    anna.click("Goods arrived");
    anna.waitToSee("What arrived?");
    expectEveryoneCanUse(*window);
    anna.fill("came-0", "2");
    anna.screenshot("arrived");
    anna.click("Book delivery");
    anna.waitToSee("2 of 3 received");
    EXPECT_EQ(stock(), 3);
    EXPECT_EQ(shop->purchases[0]->reference, "PO-2026-0001");
    anna.click("Goods arrived");
    anna.fill("came-0", "10");
    anna.click("Book delivery");
    anna.waitToSee("3 of 3 received");
    EXPECT_EQ(stock(), 4);
    EXPECT_FALSE(anna.sees("Goods arrived") || anna.sees("Cancel order"));
}

TEST_F(Purchases, ANewOrderIsStoredOnceItHasAnItem) {
    User& anna = open(view<PurchasesPage>());
    anna.click("Orders");
    anna.click("New order");
    anna.click("Close");
    anna.waitUntilGone("Order PO-2026-0001");
    EXPECT_TRUE(shop->orders.empty());
    anna.click("New order");
    anna.click("Add from price list");
    anna.waitToSee("Screen iPhone 13");
    anna.click("Add from price list");
    anna.waitToSee("Expected total 1.200,00 kr.");
    EXPECT_EQ(anna.valueOf("Supplier"), "Fjordline Parts");
    anna.click("Close");
    anna.waitToSee("PO-2026-0002 · Fjordline Parts");
    ASSERT_EQ(shop->orders.size(), 1u);
    EXPECT_EQ(shop->orders[0]->lines[0].qty, 2);
}

TEST_F(Purchases, AnOpenOrderMeetsWhatOthersDo) {
    const OrderLine first{.description = "First"}, second{.description = "Second", .qty = 5};
    PurchaseOrder order = shop->newOrder("Vondel");
    order.lines = {first, second};
    shop->saveOrder(order);
    User& anna = open(view<PurchasesPage>());
    anna.click("Orders (1)");
    anna.click("PO-2026-0001 · Vondel");
    anna.doubleClickSlowly("Fewer"); // the second line stands there by then
    anna.waitUntilGone("First");
    anna.click("Close");
    anna.waitUntilGone("Items");
    ASSERT_EQ(shop->orders[0]->lines.size(), 1);
    EXPECT_EQ(shop->orders[0]->lines[0].qty, 5);

    shop->markOrderSent(shop->orders[0]);
    anna.click("PO-2026-0001 · Vondel");
    anna.click("Goods arrived");
    anna.waitToSee("What arrived?");
    shop->cancelOrder(shop->orders[0]);
    anna.click("Book delivery");
    anna.waitUntilGone("What arrived?");
    EXPECT_TRUE(anna.sees("Cancelled"));
    EXPECT_TRUE(shop->purchases.empty());
    anna.fill("Supplier email (optional)", "a@b.example");
    shop->deleteOrder(shop->orders[0]);
    anna.click("Close");
    anna.waitToSee("This order was deleted.");
    EXPECT_TRUE(shop->orders.empty());
}
