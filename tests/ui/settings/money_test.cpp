#include "support/screen_test.h"
#include "ui/settings/settings_page.h"

class MoneySettingsTest : public ScreenTest {
protected:
    MoneySettingsTest() { settingsWanted.set(SettingsTopic::money); }
};

TEST_F(MoneySettingsTest, daysAreRoundedAndAnEmptyFieldIsNone) {
    User& user = open(view<SettingsPage>());
    const struct {
        QString typed;
        int days;
    } cases[] = {{"14,6", 15}, {"", 0}, {"30", 30}, {"a month", 30}};
    for (const auto& [typed, days] : cases) {
        user.fill("Payment terms (days)", typed);
        EXPECT_EQ(shop->settings.paymentTermsDays, days) << typed.toStdString();
    }
}

TEST_F(MoneySettingsTest, theLastPaymentMethodStays) {
    shop->settings.paymentMethods = {"Card", "Cash"};
    User& user = open(view<SettingsPage>());
    for (const QString& typed : {"Card", "  ", " Voucher "}) {
        user.click("Add");
        user.type(typed + "\n");
        user.waitUntilGone("Add payment method");
    }
    EXPECT_EQ(shop->settings.paymentMethods, QStringList({"Card", "Cash", "Voucher"}));
    user.click("Remove Cash");
    EXPECT_TRUE(user.sees("Choose which payment method is cash"));
    user.click("Remove Voucher");
    EXPECT_FALSE(user.find("Remove Card"));
}

TEST_F(MoneySettingsTest, aSeriesMovesWhenItsFieldIsLeftButNeverBackOntoUsedNumbers) {
    User& user = open(view<SettingsPage>());
    user.fill("next-invoice-number", "94");
    EXPECT_EQ(shop->settings.nextInvoiceNumber, 1);
    user.click("next-receipt-number");
    EXPECT_EQ(shop->settings.nextInvoiceNumber, 94);
    EXPECT_TRUE(user.sees(QString("INV-%1-0094").arg(Time::now().year())));
    user.fill("next-invoice-number", "12\n");
    EXPECT_EQ(shop->settings.nextInvoiceNumber, 12);

    shop->createJob({}, {}, "Broken");
    for (const QString& typed : {"11", "0", "many"}) {
        user.press(QKeySequence::SelectAll); // the field still has the focus
        user.type(typed + "\n");
        user.waitToSee("Numbers already used can't be issued again. Choose 12 or higher.");
        EXPECT_TRUE(user.texts().contains("12"));
        EXPECT_EQ(shop->settings.nextInvoiceNumber, 12);
    }
}

TEST_F(MoneySettingsTest, creditNotesCanHaveASeriesOfTheirOwn) {
    User& user = open(view<SettingsPage>());
    EXPECT_TRUE(user.find("next-credit-note-number"));
    user.click("credit-note-series");
    EXPECT_FALSE(user.find("next-credit-note-number"));
    EXPECT_EQ(shop->settings.creditNoteSeries, "invoice");
}

TEST_F(MoneySettingsTest, anIbanIsShownInGroupsAndCheckedWhileItIsTyped) {
    User& user = open(view<SettingsPage>());
    user.fill("IBAN", "dk50 0040 0440 1162 44");
    EXPECT_TRUE(user.sees("Check the IBAN: the check digits do not match"));
    user.fill("IBAN", "dk50 0040 0440 1162 43");
    EXPECT_FALSE(user.sees("Check the IBAN"));
    EXPECT_EQ(shop->settings.iban, "DK5000400440116243");
    user.click("BIC / SWIFT (optional)");
    user.type("havndkkk");
    EXPECT_FALSE(user.sees("A BIC has 8 or 11"));
    EXPECT_EQ(user.valueOf("IBAN"), "DK50 0040 0440 1162 43");
}
