#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/clock_button.h"
#include "ui/frame/root.h"
#include "ui/kit/layout.h"
#include "ui/settings/settings_page.h"
#include "ui/settings/staff.h"
#include "ui/shop/allowed.h"

class StaffTest : public ScreenTest {
protected:
    StaffTest() {
        shop->settings.setupDone = true;
        settingsWanted.set(SettingsTopic::team);
    }

    void typePin(const QString& pin) {
        user->fill("New PIN (4 to 8 digits)", pin);
        user->fill("Repeat the PIN", pin);
        user->click("Save");
    }
    // Anna becomes the owner; gives the recovery code.
    QString turnOnTheLock() {
        user->click("pin-lock");
        user->click("Anna");
        typePin("1234");
        user->waitToSee("Your recovery code");
        const QStringList texts = user->texts();
        const QString code =
            texts.filter(QRegularExpression("^[A-Z2-9]{4}-[A-Z2-9]{4}-[A-Z2-9]{4}$")).value(0);
        user->click("I wrote it down");
        user->waitToSee("PIN lock is on.");
        return code;
    }
    void signIn(const QString& name, const QString& pin) {
        user->waitToSee("Who is working?");
        user->click(name);
        user->type(pin + "\n");
    }
};

TEST_F(StaffTest, theLockIsTurnedOnByItsOwnerWhoStaysSignedIn) {
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    user.click("pin-lock");
    user.click("Anna");
    user.press(Qt::Key_Escape); // no PIN, no lock
    settle();
    EXPECT_FALSE(shop->settings.staffLock);
    EXPECT_TRUE(ownersWithPin().isEmpty());

    EXPECT_FALSE(turnOnTheLock().isEmpty());
    EXPECT_TRUE(shop->lockEnabled());
    EXPECT_EQ(shop->signedIn, "Anna");
    EXPECT_TRUE(user.sees("Recovery code is set"));
    user.click("Remove Anna");
    user.waitToSee("The last owner with a PIN cannot be removed.");

    // Once more needs the owner's PIN.
    user.click("pin-lock");
    EXPECT_FALSE(shop->settings.staffLock);
    user.click("pin-lock");
    user.fill("pin", "9999");
    user.click("Continue");
    user.waitToSee("Wrong PIN");
    EXPECT_FALSE(shop->settings.staffLock);
    user.fill("pin", "1234");
    user.click("Continue");
    user.waitFor([&] { return shop->lockEnabled(); });
}

TEST_F(StaffTest, wrongPinsMakeOneWaitAndTheRightOneOpensWhatWasThere) {
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    turnOnTheLock();
    user.click("settings-group-0");
    user.fill("Business name", "Nordic");
    shop->signOut();
    user.waitToSee("Who is working?");
    EXPECT_FALSE(user.find("Business name"));
    expectEveryoneCanUse(*window);
    for (int wrong = 1; wrong <= 3; ++wrong) {
        user.type("000000000\n"); // the ninth digit is ignored
        user.waitToSee("Wrong PIN");
        EXPECT_EQ(user.sees("Try again in 3 s."), wrong == 3);
        user.press(Qt::Key_Backspace);
        user.type("1");
        EXPECT_FALSE(user.sees("Wrong PIN"));
        user.press(Qt::Key_Backspace);
    }
    user.type("1234\n"); // too early
    user.waitToSee("Wrong PIN");
    EXPECT_TRUE(shop->locked());
    shop.now = shop.now + std::chrono::seconds(3);
    user.type("1234");
    user.click("Unlock");
    user.waitFor([&] { return !shop->locked(); });
    EXPECT_EQ(user.valueOf("Business name"), "Nordic");
}

TEST_F(StaffTest, theRecoveryCodeTurnsTheLockOff) {
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    const QString code = turnOnTheLock();
    shop->signOut();
    user.waitToSee("Who is working?");
    user.click("Forgot your PIN?");
    user.fill("Recovery code", "AAAA-AAAA-AAAA");
    user.click("Unlock");
    user.waitToSee("That code is not right.");
    user.fill("Recovery code", code.toLower().remove('-'));
    user.click("Unlock");
    user.waitFor([&] { return !shop->settings.staffLock; });
    user.waitToSee("Staff and PINs");
    EXPECT_FALSE(shop->settings.recoveryHash.isEmpty());

    shop->settings.recoveryHash.clear();
    shop->signedIn.reset();
    shop->settings.staffLock = true;
    shop->changed();
    user.waitToSee("Who is working?");
    user.click("Forgot your PIN?");
    user.waitToSee("This shop has no recovery code yet.");
    EXPECT_TRUE(shop->locked());
}

TEST_F(StaffTest, whoeverAsksForARecoveryCodeMeanwhileWaitsForTheOneDialog) {
    User& user = open(view<Root>());
    int ended = 0;
    const auto ask = [&]() -> Task<> {
        co_await showNewRecoveryCode();
        ++ended;
    };
    for (int i = 0; i < 3; ++i) startFlow(kept(ask));
    user.click("I wrote it down");
    user.waitFor([&] { return ended == 3; }, "all of them");
    EXPECT_FALSE(user.sees("Your recovery code"));
}

TEST_F(StaffTest, aDialogLeftOpenByTheOwnerIsNoWayAroundThePermissions) {
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    turnOnTheLock();
    finished(shop->setPin("Bo", "5678"));
    user.click("staff-Bo");
    user.click("Change prices and settings");
    EXPECT_TRUE(shop->profileOf("Bo")->permissions.contains(Permission::prices));
    shop->signOut();
    signIn("Bo", "5678");
    user.waitToSee("Everyone can work on jobs");
    user.click("owner");
    user.waitToSee("Only an owner can change staff and PINs.");
    user.click("Change PIN");
    typePin("1111");
    settle();
    user.click("Done");
    EXPECT_FALSE(shop->profileOf("Bo")->owner);
    EXPECT_TRUE(finished(shop->checkPin("Bo", "5678")));

    user.click("time-clock");
    user.click("pin-lock");
    user.click("Remove Bo");
    settle();
    EXPECT_TRUE(shop->lockEnabled());
    EXPECT_FALSE(shop->settings.timeClock);
    EXPECT_TRUE(shop->settings.technicians.contains("Bo"));
    EXPECT_FALSE(allowed(Permission::remove));
    user.waitToSee(
        "This needs the permission \"Delete customers, devices, jobs and payments\". Ask the owner.");
}

TEST_F(StaffTest, peopleComeAndGo) {
    User& user = open(view<Root>());
    user.click("sidebar-page-5"); // the settings
    user.click("Add");
    user.type(" Carla \n");
    user.waitToSee("Carla");
    EXPECT_EQ(shop->settings.technicians, QStringList({"Anna", "Bo", "Carla"}));
    user.click("Remove Anna");
    user.click("Remove");
    user.waitFor([&] { return shop->settings.defaultTechnician == "Bo"; });
    user.click("Remove Bo");
    user.click("Remove");
    user.waitFor([&] { return shop->settings.technicians == QStringList("Carla"); });
    EXPECT_FALSE(user.find("Remove Carla"));
}

TEST_F(StaffTest, theClockButtonCountsTheHoursOfWhoWorksHere) {
    shop->settings.timeClock = true;
    User& user = open(column({clockButton(true)}));
    user.click("Clock in");
    user.waitToSee("Clock out · 0:00");
    shop.now = shop.now + std::chrono::minutes(95);
    user.click("clock-button");
    user.waitToSee("This ends the shift for Anna (1:35).");
    user.click("Clock out");
    user.waitToSee("Anna clocked out (1:35)");
    EXPECT_FALSE(shop->openTimeEntry("Anna"));
    shop->settings.timeClock = false;
    EXPECT_FALSE(clockButton(true));
}
