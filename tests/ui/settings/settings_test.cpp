#include "support/screen_test.h"
#include "ui/frame/root.h"
#include "ui/kit/layer.h"
#include "ui/settings/lock_screen.h"
#include "ui/settings/settings_page.h"

class SettingsTest : public ScreenTest {};

TEST_F(SettingsTest, looks) {
    User& user = open(view<SettingsPage>());
    user.screenshot("shop");
    user.click("settings-group-1");
    user.screenshot("money");
    user.click("settings-group-3");
    user.screenshot("team");
    user.click("staff-Anna");
    user.screenshot("anna");
    user.click("Set PIN");
    user.screenshot("pin");
    user.press(Qt::Key_Escape);
    user.press(Qt::Key_Escape);
    resize({1000, 700});
    user.screenshot("team1000");
    resize({700, 700});
    user.screenshot("team700");
    user.press(Qt::Key_Escape);
    user.screenshot("list700");
    shop->settings.businessName = "Nordic Phone Repair";
    shop->settings.staff["Anna"].owner = true;
    finished(shop->setPin("Anna", "1234"));
    finished(shop->setPin("Bo", "1234"));
    resize({1000, 700});
    shop->settings.staffLock = true;
    shop->updateSettings();
    openLayer([](Leave) { return view<LockScreen>(); }, {.kind = LayerKind::cover});
    user.click("Anna");
    user.type("123");
    user.screenshot("lock");
    user.click("Forgot");
    user.screenshot("forgot");
    finished(shop->createRecoveryCode());
    user.click("Forgot");
    user.screenshot("forgot2");
}

TEST_F(SettingsTest, whatOneTypesOutlivesAnotherLanguageAndAnotherLayout) {
    L10n::install("da", R"({"Business name": "Firmanavn", "Settings": "Indstillinger"})");
    shop->settings.setupDone = true;
    User& user = open(view<Root>());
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
