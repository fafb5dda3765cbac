#include "data/edit.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/root.h"
#include "ui/settings/settings_page.h"

#include <QFile>

class SettingsTest : public ScreenTest {
protected:
    void signInAs(const QString& name) {
        shop->signedIn = name;
        shop->changed();
        settle();
    }
    // The lock is in force, with Anna as its owner.
    void lock() {
        shop->settings.staff["Anna"].owner = true;
        finished(shop->setPin("Anna", "1234"));
        shop->settings.staffLock = true;
    }
};

TEST_F(SettingsTest, whatIsTypedIsStoredAtOnceWithoutBlanksAroundIt) {
    User& user = open(view<SettingsPage>());
    user.fill("Business name", " Nordic Phone Repair ");
    EXPECT_EQ(shop->settings.businessName, "Nordic Phone Repair");
    EXPECT_EQ(user.valueOf("Business name"), " Nordic Phone Repair ");

    user.fill("Review link", "http://example.com");
    EXPECT_TRUE(user.sees("This is not a link that starts with https://. No QR code is printed."));
    user.fill("Review link", "https://g.page/r/" + QString(140, 'x'));
    EXPECT_TRUE(user.sees("This link is too long for a QR code."));
    user.fill("Review link", "https://g.page/r/nordic");
    EXPECT_TRUE(user.sees("Paste the link to your Google review page."));
}

TEST_F(SettingsTest, whatAnotherComputerChangedStandsThereBeforeOneTypesOn) {
    User& user = open(view<SettingsPage>());
    EXPECT_NE(user.valueOf("Business name"), "New name");
    edit([](AppStore& shop) { shop.settings.businessName = "New name"; });
    settle();
    EXPECT_EQ(user.valueOf("Business name"), "New name");
    settingsWanted.set(SettingsTopic::money);
    user.waitToSee("Region, currency and tax");
    edit([](AppStore& shop) { shop.settings.currencySymbol = "EUR"; });
    settle();
    EXPECT_EQ(user.valueOf("Currency symbol"), "EUR");
}

TEST_F(SettingsTest, whatCannotBeStoredDoesNotStandThereEither) {
    User& user = open(view<SettingsPage>());
    user.fill("Business name", "Nordic");
    QFile lock(shop.path("quelmo.lock"));
    ASSERT_TRUE(lock.open(QFile::WriteOnly | QFile::Truncate));
    lock.write(
        QString(R"({"session":"x","device":"Bench","since":"%1","at":"%1"})").arg(shop.now.iso()).toUtf8());
    lock.close();
    finished(shop->checkLock());
    ASSERT_TRUE(shop->readOnly());
    user.fill("Business name", "Other");
    user.waitToSee("The data is open on another computer. Nothing can be changed here.");
    EXPECT_EQ(user.valueOf("Business name"), "Nordic");
    EXPECT_EQ(shop->settings.businessName, "Nordic");
}

TEST_F(SettingsTest, groupsAreFoundByWhatTheyHold) {
    User& user = open(view<SettingsPage>());
    for (int group = 0; user.find(QString("settings-group-%1").arg(group)); ++group) {
        user.click(QString("settings-group-%1").arg(group));
        expectEveryoneCanUse(*window);
        user.screenshot(QString("group-%1").arg(group));
    }
    const struct {
        QString typed, found, below;
    } cases[] = {
        {"cUrr", "settings-group-1", "Region, currency and tax · Currency · Currency symbol"},
        {" team ", "settings-group-3", "People, roles and PINs"},
        {"cvr", "settings-group-0", "CVR no."},
        {"drawer", "settings-group-1", "Float in the drawer (DKK)"},
    };
    for (const auto& [typed, found, below] : cases) {
        user.fill("Search settings", typed);
        for (const QString& group :
             {"settings-group-0", "settings-group-1", "settings-group-3", "settings-group-6"})
            EXPECT_EQ(bool(user.find(group)), group == found) << typed.toStdString();
        EXPECT_TRUE(user.texts().contains(below)) << typed.toStdString();
    }
    const auto isInView = [&](const char* what) { return !user.find(what)->visibleRegion().isEmpty(); };
    user.click("settings-group-1");
    user.waitFor([&] { return isInView("Float in the drawer (DKK)"); });
    EXPECT_FALSE(isInView("Currency symbol"));

    user.fill("Search settings", "Zebra ");
    EXPECT_TRUE(user.sees("No settings match \"Zebra\"."));
    user.fill("Search settings", "  ");
    EXPECT_TRUE(user.find("settings-group-6"));
}

TEST_F(SettingsTest, aNarrowWindowShowsTheGroupsOrOneOfThem) {
    User& user = open(view<SettingsPage>(), {700, 700});
    EXPECT_FALSE(user.find("Business name"));
    user.click("Team");
    EXPECT_FALSE(user.find("Search settings"));
    user.press(Qt::Key_Escape);
    EXPECT_TRUE(user.find("Search settings"));
    settingsWanted.set(SettingsTopic::money);
    user.waitToSee("Region, currency and tax");
    resize({1440, 900});
    EXPECT_TRUE(user.find("Search settings"));
    EXPECT_TRUE(user.sees("Region, currency and tax"));
}

TEST_F(SettingsTest, aRequestedGroupOpensWithThePage) {
    settingsWanted.set(SettingsTopic::team);
    User& user = open(view<SettingsPage>());
    EXPECT_TRUE(user.sees("Staff and PINs"));
    EXPECT_EQ(settingsWanted.take(), std::nullopt);
}

TEST_F(SettingsTest, aCountryFillsInTheRegionAndTheRestCanBeAdjusted) {
    settingsWanted.set(SettingsTopic::money);
    User& user = open(view<SettingsPage>());
    user.click("Country or region");
    user.type("chf\n");
    user.waitToSee("Using Switzerland: CHF, VAT 8.1%. Adjust anything below.");
    EXPECT_EQ(user.valueOf("Standard rate %"), "8.1");
    EXPECT_EQ(user.valueOf("Currency symbol"), "CHF");
    EXPECT_TRUE(user.sees("CHF 1'234.50"));
    EXPECT_EQ(shop->settings.cashRounding, 0.05);

    user.fill("Standard rate %", "2,6");
    EXPECT_EQ(shop->settings.taxRate, 2.6);
    user.fill("Tax name", "");
    EXPECT_EQ(shop->settings.taxName, "Tax");
    user.fill("Job number prefix", "");
    EXPECT_TRUE(user.texts().contains("2026-0001"));
    user.click("Currency");
    user.click("SEK · Swedish krona");
    EXPECT_EQ(user.valueOf("Currency symbol"), "kr");
    EXPECT_EQ(shop->settings.countryCode, "CH");
}

TEST_F(SettingsTest, aPrefixOfAnotherSeriesIsRefused) {
    settingsWanted.set(SettingsTopic::money);
    User& user = open(view<SettingsPage>());
    for (const char* taken : {"CN", "cn ", "R"}) {
        user.fill("Invoice number prefix", taken);
        EXPECT_TRUE(user.sees("Another number series has this prefix")) << taken;
        EXPECT_EQ(shop->settings.invoicePrefix, "INV") << taken;
    }
    user.fill("Invoice number prefix", "QM"); // jobs and invoices may have one together
    EXPECT_FALSE(user.sees("Another number series has this prefix"));
    EXPECT_EQ(shop->settings.invoicePrefix, "QM");
    user.fill("Receipt number prefix", "QM");
    EXPECT_EQ(shop->settings.receiptPrefix, "R");
    EXPECT_EQ(user.valueOf("Invoice number prefix"), "QM");
}

TEST_F(SettingsTest, theTaxIsNamedInThePersonsLanguageAndKeptInEnglish) {
    settingsWanted.set(SettingsTopic::money);
    L10n::use("de");
    User& user = open(view<SettingsPage>());
    EXPECT_EQ(user.valueOf("Name der Steuer"), "MwSt.");
    const std::pair<const char*, const char*> typedAndKept[]{
        {"GST", "GST"}, {" MwSt. ", "VAT"}, {"Abgabe", "Abgabe"}, {"", "Tax"}};
    for (const auto& [typed, kept] : typedAndKept) {
        user.fill("Name der Steuer", typed);
        EXPECT_EQ(shop->settings.taxName, kept);
    }
    L10n::use("en");
}

TEST_F(SettingsTest, withoutThePermissionOnlyTheLanguageCanBeChanged) {
    lock();
    shop->signedIn = "Anna";
    User& user = open(view<SettingsPage>());
    user.click("Business name");
    signInAs("Bo");
    EXPECT_FALSE(user.find("Business name"));
    EXPECT_FALSE(user.find("Search settings"));
    EXPECT_TRUE(
        user.sees("Other settings need the permission \"Change prices and settings\". Ask the owner."));
    user.click("App language");
    user.click("Svenska");
    EXPECT_EQ(shop->settings.language, "sv");
}

TEST_F(SettingsTest, whatOneTypesOutlivesAnotherLanguageAndAnotherLayout) {
    L10n::install("da", R"({"Business name": "Firmanavn", "Settings": "Indstillinger"})");
    shop->settings.setupDone = true;
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    user.fill("Business name", "Nordic ");
    L10n::use("da");
    window->renew();
    EXPECT_EQ(user.valueOf("Firmanavn"), "Nordic ");
    EXPECT_TRUE(user.sees("Indstillinger"));
    user.type("Repair");
    L10n::use("en");
    window->renew();

    user.click("settings-group-0"); // so that a narrow window shows it too
    user.click("Business name");
    for (const QSize size : {QSize(1000, 700), QSize(700, 700), QSize(1440, 900)}) {
        resize(size);
        user.type("!");
    }
    EXPECT_EQ(shop->settings.businessName, "Nordic Repair!!!");
}
