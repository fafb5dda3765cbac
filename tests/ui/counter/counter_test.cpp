#include "network/counter_screen.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/shell.h"
#include "ui/shop/open.h"
#include "ui/shop/ui_prefs.h"

namespace {

class CounterTest : public ScreenTest {
protected:
    CounterTest() {
        uiPrefs().load(shop.path(""));
        shop->settings.paymentMethods = QStringList{"Card", "Cash", "Gift card"};
        shop->settings.cashRounding = 0.5;
        cable = addPart("Cable USB-C", 99.95, 5, "5701234567899");
        shopCase = addPart("Case", 149, 1, "CASE-1");
    }
    Ref<PriceItem> addPart(const QString& name, double price, int stock, const QString& barcode) {
        const Ref<PriceItem> item = shop.addPart(name, price, stock);
        shop.change(item).barcode = barcode;
        return shop->stored(item);
    }
    User& open(QSize size = {1440, 900}) {
        ScreenTest::open(view<Shell>(), size);
        openPage(counterPage);
        settle();
        return *user;
    }
    const Sale& sale() { return *shop->sales.back(); }
    int stockOf(const Ref<PriceItem>& item) { return shop->item(item->id)->stock; }

    Ref<PriceItem> cable, shopCase;
};

} // namespace

TEST_F(CounterTest, sellsByScannerAndKeyboardAlone) {
    User& user = open();
    expectEveryoneCanUse(*window);
    user.type("5701234567899\nUNKNOWN\n5701234567899\nCASE-1\n"); // the next code replaces one nothing has
    EXPECT_TRUE(user.sees("Case"));
    expectEveryoneCanUse(*window);
    user.screenshot("counter-sale");
    ASSERT_TRUE(counterScreen());
    EXPECT_EQ(counterScreen()->lines.size(), 2);
    openPage(settingsPage);
    settle();
    EXPECT_FALSE(counterScreen());
    openPage(counterPage);
    settle();
    EXPECT_EQ(user.focused(), "counter-search");
    user.click("More");
    user.click("Fewer");
    openPage(counterPage); // as it stands there already
    EXPECT_EQ(user.focused(), "counter-search");

    user.press(QKeySequence(Qt::CTRL | Qt::Key_Return)); // to the cash
    user.type("300\n");
    EXPECT_TRUE(user.sees("49,00 kr. short"));
    EXPECT_TRUE(shop->sales.empty());
    user.click("pay-1");
    EXPECT_TRUE(shop->sales.empty());
    user.type("400\n"); // the keyboard is at what is wrong
    user.waitToSee("Change to give: 51,00 kr.");
    user.screenshot("counter-done");
    ASSERT_EQ(shop->sales.size(), 1u);
    EXPECT_EQ(sale().method, "Cash");
    EXPECT_DOUBLE_EQ(sale().amountPaid(), 349);
    EXPECT_EQ(stockOf(cable), 3);
    user.type("\n");
    user.waitUntilGone("Change to give: 51,00 kr.");
    user.type("CASE-1\n"); // ready for the next
    EXPECT_TRUE(user.sees("Case shows 0 in stock. Check the price list count."));
    user.doubleClickSlowly("pay-0");
    EXPECT_EQ(shop->sales.size(), 2u);
    EXPECT_EQ(user.focused(), "Done"); // for Return
    EXPECT_EQ(sale().method, "Card");
}

TEST_F(CounterTest, thePaidDialogShowsTheRealNumberOnceItHasCome) {
    TestMember member;
    shop->memberClient = &member;
    User& user = open();
    user.type("CASE-1\n");
    user.doubleClickSlowly("pay-0");
    EXPECT_TRUE(user.sees("T-1A2B-1"));
    {
        const AppStore::Edit edit(*shop);
        shop->change(shop->sales.back()).number = "R-2026-00012";
    }
    user.waitToSee("R-2026-00012");
    EXPECT_FALSE(user.sees("T-1A2B-1"));
    EXPECT_EQ(user.focused(), "Done");
    user.screenshot("paid-on-a-member");
    shop->memberClient = nullptr;
}

TEST_F(CounterTest, aScanCountsWhereverTheFocusIs) {
    User& user = open();
    user.click("Case");
    user.click("More");
    user.type("5701234567899\n");
    user.press(QKeySequence(Qt::CTRL | Qt::Key_Return));
    user.type("5701234567899\n"); // into the field for the cash
    user.type("4006381333931\n");
    EXPECT_TRUE(user.sees("No product has the code \"4006381333931\". Add it to the price list first."));
    EXPECT_TRUE(shop->sales.empty());
    user.click("pay-0");
    ASSERT_EQ(shop->sales.size(), 1u);
    ASSERT_EQ(sale().lines.size(), 2);
    EXPECT_EQ(sale().lines[0].qty, 2);
    EXPECT_EQ(sale().lines[1].qty, 2);

    user.type("5701234567899\n"); // while it still says what was paid
    EXPECT_TRUE(user.sees("1 × 99,95 kr."));
    user.click("Clear");

    user.click("Case");
    user.click("pay-0");
    user.click("Print receipt");
    user.click("page-close");
    user.type("5701234567899\n5701234567899\n"); // Return is the scanner's, not the button's
    EXPECT_TRUE(user.sees("2 × 99,95 kr."));
    user.click("Clear");
    user.fill("counter-search", "cab"); // stays in the field when its article is clicked
    user.click("Cable USB-C");
    user.click("pay-0");
    user.click("Done");
    user.type("5701234567899\n");
    user.click("pay-0");
    EXPECT_EQ(shop->sales.size(), 4u);
}

TEST_F(CounterTest, theCustomerStaysWhateverIsPressedNext) {
    shop.addCustomer("Ada");
    User& user = open();
    user.click("Case");
    user.click("Add");
    user.type("Ada\n");
    user.waitUntilGone("No customer (optional)");
    user.type("\n");
    user.click("pay-0");
    ASSERT_EQ(shop->sales.size(), 1u);
    EXPECT_EQ(sale().customerId, shop->customers[0]->id);
}

TEST_F(CounterTest, aClearedSaleCanBeHadBack) {
    User& user = open();
    user.click("Case");
    user.click("Clear");
    EXPECT_FALSE(user.sees("Total"));
    user.click("Undo");
    user.click("pay-0");
    EXPECT_EQ(shop->sales.size(), 1u);
    EXPECT_FALSE(user.find("pay-2")); // a gift card's balance wouldn't drop here
}

TEST_F(CounterTest, listedPricesAreLoweredOnlyByWhoMayGiveDiscounts) {
    shop->settings.staffLock = true;
    shop->settings.staff["Olga"] = {.pinHash = "x", .owner = true};
    shop->settings.staff["Anna"] = {.pinHash = "x", .permissions = {Permission::counter}};
    shop->signedIn = "Anna";
    User& user = open();
    user.click("Case");
    user.click("Case 1 × 149,00 kr.");
    user.fill("Unit price incl. VAT (DKK)", "1");
    user.click("Save");
    user.waitUntilGone("Edit line");
    user.click("pay-0");
    ASSERT_EQ(shop->sales.size(), 1u);
    EXPECT_EQ(sale().lines[0].unitPrice, 149);
}

TEST_F(CounterTest, refundsLinesThenWhatIsLeft) {
    const LineItem two{.description = "Case", .qty = 2, .unitPrice = 149, .itemId = shopCase->id};
    const LineItem fitting{.description = "Fitting", .qty = 1, .unitPrice = 50, .isPart = false};
    shop->createSale({two, fitting}, "Card");
    User& user = open();
    const auto refund = [&] {
        user.click("More");
        user.click("Refund");
        user.waitToSee("Credit note");
    };
    refund();
    user.click("Choose lines");
    user.click("credit-line-1");
    user.click("Fewer");
    user.click("Part returned");
    expectEveryoneCanUse(*window);
    user.screenshot("credit-note");
    resize({800, 600});
    user.screenshot("credit-note-small");
    expectEveryoneCanUse(*window);
    resize({1440, 900});
    user.click("credit-issue");
    user.waitToSee("Credit note CN-2026-0001 issued. Give back 149,00 kr. (Card).");
    EXPECT_EQ(stockOf(shopCase), 0);

    refund();
    user.click("Goodwill amount");
    user.fill("credit-goodwill", "500");
    EXPECT_TRUE(user.sees("Up to 199,00 kr. is left to credit."));
    user.click("Cash");
    user.fill("credit-goodwill", "20,20");
    EXPECT_TRUE(user.sees("20,00 kr. to give back")); // in coins
    user.click("Card");
    user.fill("credit-goodwill", "20");
    user.click("Goodwill");
    user.click("credit-issue");
    user.waitUntilGone("credit-issue");

    refund();                                     // the lines are worth more than what is left
    EXPECT_FALSE(user.sees("Back on the shelf")); // an amount puts nothing there
    user.click("Wrong price");
    user.click("credit-issue");
    user.waitUntilGone("credit-issue");
    EXPECT_TRUE(sale().fullyCredited());
    EXPECT_DOUBLE_EQ(sale().credited(), sale().totals().gross);
    EXPECT_EQ(stockOf(shopCase), 0);
}

TEST_F(CounterTest, aRepairIsPaidByGiftCardAndItsInvoiceCredited) {
    const Ref<Customer> owner = shop.addCustomer("Ada");
    const QString id =
        shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken glass")->id;
    shop->addLine(shop->job(id), {.description = "Glass", .qty = 1, .unitPrice = 350});
    shop->issueInvoice(shop->job(id));
    const QString code = shop->sellGiftCard("Card", 200)->code;
    User& user = open();
    openJob(id, JobTab::money);
    user.click("Pay with a gift card");
    user.fill("Gift card code", "ABCD");
    user.type("\n");
    user.waitToSee("No gift card with this code.");
    user.fill("Gift card code", code.toLower().replace('-', ' '));
    user.click("Check");
    user.waitToSee("Balance 200,00 kr., valid until 05.03.2029");
    expectEveryoneCanUse(*window);
    user.screenshot("gift-card-pay");
    user.doubleClick("Use the gift card");
    user.waitToSee("200,00 kr. paid with gift card " + code);
    EXPECT_EQ(shop->job(id)->balance(shop->settings), 150);
    EXPECT_EQ(shop->giftCardByCode(code)->balance, 0);

    user.click("Credit note");
    user.click("Goodwill amount");
    user.fill("credit-goodwill", "50");
    user.waitToSee("50,00 kr. comes off what Ada owes.");
    user.click("Whole invoice");
    user.click("Repair not done");
    user.waitToSee("Choose how the money goes back.");
    EXPECT_TRUE(user.sees("200,00 kr. to give back") && user.sees("150,00 kr. comes off what Ada owes."));
    user.click("Keep as credit for Ada");
    expectEveryoneCanUse(*window);
    user.screenshot("credit-note-job");
    user.doubleClick("credit-issue");
    user.waitToSee("Credit note CN-2026-0001 issued");
    ASSERT_EQ(shop->job(id)->creditNotes.size(), 1);
    EXPECT_EQ(shop->customer(owner->id)->credit, 200); // what was paid, not what was owed
    EXPECT_FALSE(shop->job(id)->invoiceNumber);
}

TEST_F(CounterTest, theDrawerIsRightAtNight) {
    shop->settings.cashFloat = 1000;
    shop->createSale({{.description = "Case", .qty = 1, .unitPrice = 149.2}}, "Cash"); // 149,00 in cash
    User& user = open();
    user.click("Sell a gift card");
    user.fill("Value (DKK)", "500");
    user.click("Paid by");
    user.click("Cash");
    expectEveryoneCanUse(*window);
    user.screenshot("gift-card");
    user.doubleClick("Sell and print");
    user.waitToSee("Gift card");
    EXPECT_EQ(shop->giftCards.size(), 1u);
    user.click("page-close");

    user.click("Close the day");
    EXPECT_TRUE(user.sees("1.649,00 kr."));
    user.fill("Cash counted (DKK)", "1640");
    EXPECT_TRUE(user.sees("Short by 9,00 kr."));
    expectEveryoneCanUse(*window);
    user.screenshot("close-of-day");
    user.doubleClick("Close and print");
    user.waitToSee("Day report");
    user.click("page-close");
    user.waitToSee("Cash short by 9,00 kr.");
    ASSERT_EQ(shop->cashUps.size(), 1u);
    EXPECT_DOUBLE_EQ(shop->cashUps[0]->expectedCash, 1649);
    user.screenshot("counter-reports");
}

TEST_F(CounterTest, anArticleStaysUnderTheMouseThoughTheWholePageFits) {
    User& user = open({720, 1200});
    const QWidget& article = *user.find("Cable USB-C");
    const auto place = [&] { return article.mapTo(window.get(), article.rect().center()); };
    const QPoint at = place();
    for (int pieces = 0; pieces < 2; ++pieces) {
        user.clickAt(at);
        EXPECT_EQ(place(), at); // and no button to pay
    }
    user.click("pay-0");
    user.click("Done");
    EXPECT_EQ(place(), at);
}

TEST_F(CounterTest, fitsASmallWindow) {
    User& user = open({800, 600});
    shop->createSale({{.description = QString("Very long name ").repeated(20), .qty = 1, .unitPrice = 9}},
                     "Card");
    user.hover("Case");
    const QWidget& article = *user.find("Case");
    const QPoint at = article.mapTo(window.get(), article.rect().center());
    for (int pieces = 0; pieces < 3; ++pieces) user.clickAt(at); // no button to pay comes there
    EXPECT_TRUE(user.sees("3 × 149,00 kr."));
    user.screenshot("counter-small");
    expectEveryoneCanUse(*window);
    user.click("Close the day");
    user.type("1");
    user.screenshot("close-of-day-small");
    expectEveryoneCanUse(*window);
}
