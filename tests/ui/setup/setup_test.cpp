#include "models/format.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/setup/setup_page.h"

class SetupTest : public ScreenTest {
protected:
    SetupTest() { shop->settings = AppSettings(); }

    void chooseCountry(const QString& name) {
        user->click("Country or region");
        user->type(name);
        user->click(name);
        user->waitUntilGone("Search country or currency");
    }
};

TEST_F(SetupTest, aNewOwnerAnswersThreeQuestionsAndHasAShopInTheirOwnCurrency) {
    User& user = open(view<SetupPage>());
    expectEveryoneCanUse(*window);
    user.fill("Business name", "  Nordic Phone Repair ");
    user.fill("Your name", " Anna Lund");
    chooseCountry("Denmark");
    EXPECT_TRUE(user.sees("Automatic (Dansk)"));
    user.fill("Street address", "Havnegade 12");
    user.fill("CVR no.", "12345678");
    user.fill("MobilePay number", "55512");
    EXPECT_TRUE(user.sees("CVR no. 12345678")); // on the receipt
    user.click("sample-data");
    EXPECT_FALSE(shop->settings.setupDone);
    EXPECT_EQ(shop->settings.businessName, "");
    user.click("finish-setup");

    const AppSettings& settings = shop->settings;
    EXPECT_TRUE(settings.setupDone);
    EXPECT_EQ(settings.businessName, "Nordic Phone Repair");
    EXPECT_EQ(settings.technicians, QStringList("Anna Lund"));
    EXPECT_EQ(settings.defaultTechnician, "Anna Lund");
    EXPECT_EQ(settings.currency, "DKK");
    EXPECT_EQ(settings.taxRate, 25);
    EXPECT_EQ(settings.address, "Havnegade 12");
    EXPECT_EQ(settings.registrationNo, "12345678");
    EXPECT_EQ(settings.mobilePayNumber, "55512");
    EXPECT_EQ(settings.appLanguage(), "da");
    EXPECT_TRUE(shop->hasDemoData());
}

TEST_F(SetupTest, whatIsMissingIsShownOnceSomebodyWantsToFinish) {
    User& user = open(view<SetupPage>(), {1000, 700});
    EXPECT_FALSE(user.sees("Required"));
    user.click("finish-setup");
    EXPECT_EQ(user.texts().count("Required"), 2);
    EXPECT_TRUE(user.sees("Choose a country"));
    EXPECT_TRUE(user.sees("Fill in the fields marked in red above first."));

    user.type("Nordic"); // into the first missing field
    EXPECT_EQ(user.valueOf("business-name"), "Nordic");
    EXPECT_EQ(user.texts().count("Required"), 1);
    user.click("finish-setup");
    user.type("Anna");
    user.click("finish-setup");
    EXPECT_FALSE(shop->settings.setupDone);
    chooseCountry("Norway");
    EXPECT_FALSE(user.sees("Fill in the fields marked in red above first."));
    user.click("finish-setup");
    EXPECT_TRUE(shop->settings.setupDone);
    EXPECT_FALSE(shop->hasDemoData());
}

TEST_F(SetupTest, aShopWithCustomersGetsNoSampleData) {
    shop.addCustomer("Mette Holm");
    shop->settings.countryCode = "SE";
    User& user = open(view<SetupPage>());
    EXPECT_TRUE(user.sees("Sweden"));
    user.fill("Business name", "Nordic");
    user.fill("Your name", "Anna");
    user.click("sample-data");
    user.click("finish-setup");
    EXPECT_TRUE(shop->settings.setupDone);
    EXPECT_FALSE(shop->hasDemoData());
}

TEST_F(SetupTest, aCountryShowsItsAmountsTaxAndDate) {
    const struct {
        const char *country, *amount, *tax, *date;
    } samples[] = {
        {"Austria", "€1.234,50", "VAT 20%", "05.03.2026"},
        {"Finland", "1 234,50 €", "ALV 25,5%", "05.03.2026"},
        {"Hungary", "1 235 Ft", "ÁFA 27%", "2026-03-05"},
        {"Japan", "¥1,235", "Consumption tax 10%", "2026-03-05"},
        {"Netherlands", "€1.234,50", "BTW 21%", "05-03-2026"},
        {"South Africa", "R 1 234,50", "VAT 15%", "2026-03-05"},
        {"Switzerland", "CHF 1'234.50", "VAT 8.1%", "05.03.2026"},
        {"United Kingdom", "£1,234.50", "VAT 20%", "05/03/2026"},
        {"United States", "$1,234.50", "Sales tax 0%", "03/05/2026"},
    };
    User& user = open(view<SetupPage>());
    for (const auto& [country, amount, tax, date] : samples) {
        chooseCountry(country);
        const QString shown = QStringList{amount, tax, date}.join("  ·  ");
        EXPECT_TRUE(user.texts().replaceInStrings("\u00a0", " ").contains(shown)) << shown.toStdString();
    }
    EXPECT_EQ(shop->settings.countryCode, "");
    EXPECT_EQ(Fmt::settings().currency, "EUR"); // the shop's own formats stay as they are
}
