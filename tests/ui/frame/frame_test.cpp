#include "data/edit.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/data_lock.h"
#include "ui/frame/lost_data.h"
#include "ui/frame/menu_bar.h"
#include "ui/frame/root.h"
#include "ui/frame/toolbar.h"
#include "ui/frame/update_check.h"
#include "ui/kit/messages.h"
#include "ui/shared/initials.h"
#include "ui/shared/picking.h"
#include "ui/shop/allowed.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/ui_prefs.h"

#include <QFile>

class FrameTest : public ScreenTest {
protected:
    FrameTest() {
        uiPrefs().load(shop.path(""));
        shop->settings.setupDone = true;
    }
    // Anna owns the shop, Bo may do nothing that needs a permission.
    void lock() {
        finished(shop->setPin("Anna", "1234"));
        finished(shop->setPin("Bo", "5678"));
        shop->settings.staff["Anna"].owner = true;
        shop->settings.staff["Bo"].permissions = {};
        shop->settings.staffLock = true;
        shop->changed();
        settle();
    }
};

TEST_F(FrameTest, theSidebarStandsSlidesOrHidesInADrawer) {
    shop->settings.timeClock = true;
    User& user = open(view<Root>(), {1200, 800});
    expectEveryoneCanUse(*window);
    EXPECT_TRUE(user.find("sidebar-page-5"));
    user.click("sidebar-toggle");
    user.waitFor([&] { return !user.find("sidebar-page-5"); }, "the docked sidebar to go");
    EXPECT_TRUE(uiPrefs().sidebarHidden());

    resize({1000, 700});
    EXPECT_FALSE(user.find("sidebar-page-5"));
    user.click("sidebar-toggle");
    user.click("sidebar-page-5"); // and choosing a page closes it
    user.waitFor([&] { return !user.find("sidebar-page-5"); }, "the sidebar over the page to go");

    resize({800, 700});
    expectEveryoneCanUse(*window);
    EXPECT_FALSE(user.find("shell-toolbar"));
    EXPECT_FALSE(user.sees("Clock in"));
    user.click("More");
    EXPECT_TRUE(user.sees("Clock in"));
    user.click("sidebar-page-5");
    user.waitFor([&] { return !user.find("sidebar-page-5"); }, "the drawer to close");
}

// The menus in the window. Where the system has a menu bar, it sees to them itself.
class MenuBarTest : public FrameTest {
    void SetUp() override {
        if (hasSystemMenus) GTEST_SKIP() << "the system's own menu bar";
    }
};

TEST_F(MenuBarTest, oneMenuMakesWayForAnotherAndReturnChoosesNothingYet) {
    User& user = open(view<Root>());
    user.click("Quelmo");
    user.waitToSee("Quit Quelmo");
    user.press(Qt::Key_Return);
    EXPECT_TRUE(user.sees("Quit Quelmo"));
    user.clickAt(user.find("File")->mapTo(window.get(), QPoint(5, 5)));
    user.waitToSee("Check in a device…");
    EXPECT_FALSE(user.sees("Quit Quelmo"));
}

TEST_F(MenuBarTest, theMenusOpenByKeyboard) {
    User& user = open(view<Root>());
    user.press(Qt::Key_F10);
    user.waitToSee("Quit Quelmo");
    user.press(Qt::Key_Right);
    user.waitToSee("Check in a device…");
    user.press(Qt::Key_Left);
    user.waitToSee("Quit Quelmo");
}

TEST_F(FrameTest, aPageIsFoundAgainAsItWasLeft) {
    const auto owner = shop.addCustomer("Mette");
    shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken");
    User& user = open(view<Root>());
    user.click("sidebar-page-3");
    user.click("Mette · Broken");
    EXPECT_TRUE(focusedJob().job());
    user.fill("jobs-search", "mett");
    user.click("sidebar-page-5");
    EXPECT_FALSE(user.find("jobs-search"));
    EXPECT_FALSE(focusedJob().job()) << "the menus act on what is seen";
    edit([&](AppStore& shop) { shop.change(owner).name = "Mettine"; });
    user.click("sidebar-page-3");
    EXPECT_EQ(user.valueOf("jobs-search"), "mett");
    EXPECT_TRUE(user.sees("Mettine · Broken")) << "what changed meanwhile is there";
    EXPECT_TRUE(focusedJob().job());
}

TEST_F(FrameTest, theKeyboardComesWithThePageWhichIsNamed) {
    User& user = open(view<Root>());
    user.press(Qt::CTRL | Qt::Key_4);
    EXPECT_EQ(window->focusWidget()->accessibleName(), "Customers");
    user.press(Qt::Key_Tab);
    EXPECT_EQ(user.focused(), "Import") << "and goes on with what stands there";

    window->focusWidget()->clearFocus(); // what was pressed has gone
    confirm({.title = "Sure?"});
    user.click("Continue");
    user.waitUntilGone("Sure?");
    EXPECT_EQ(window->focusWidget()->accessibleName(), "Customers");
}

TEST_F(FrameTest, lockingCoversEverythingUntilSomebodySignsIn) {
    User& user = open(view<Root>());
    startFlow([]() -> Task<> { co_await confirm({.title = "Delete this job?"}); }());
    user.waitToSee("Delete this job?");

    lock();
    user.waitUntilGone("Delete this job?");
    EXPECT_FALSE(user.find("sidebar-page-5"));
    user.press(QKeySequence("Ctrl+K"));
    user.press(QKeySequence("Escape"));
    EXPECT_FALSE(user.find("global-search"));

    ASSERT_TRUE(finished(shop->signIn("Anna", "1234")));
    user.waitToSee("Delete this job?"); // as it was
}

TEST_F(FrameTest, whileTheDataIsOpenElsewhereThePageCanOnlyBeRead) {
    User& user = open(view<Root>());
    QFile other(shop.path("quelmo.lock"));
    ASSERT_TRUE(other.open(QFile::WriteOnly));
    other.write(QString(R"({"session":"x","device":"Bench Mac","since":"%1","at":"%1"})")
                    .arg(shop.now.iso())
                    .toUtf8());
    other.close();
    finished(shop->checkLock());
    user.waitToSee("Open on Bench Mac since");
    EXPECT_FALSE(mayChangeData());
    user.press(QKeySequence("Ctrl+K")); // a dialog keeps the keyboard whatever comes in
    user.type("me");
    shop->changed();
    resize({1400, 880});
    user.type("tte");
    EXPECT_EQ(user.valueOf("global-search"), "mette");
    user.press(Qt::Key_Escape);
    user.waitUntilGone("mette");
    user.click("Work here instead");
    user.waitFor([&] { return !shop->readOnly(); });
    EXPECT_TRUE(mayChangeData());
}

TEST_F(FrameTest, theSearchShowsTheFirstHitAfterEachLetter) {
    for (int i = 0; i < 30; ++i) shop.addCustomer("Mette " + QString::number(i));
    User& user = open(view<Root>(), {1200, 400});
    user.press(QKeySequence("Ctrl+K"));
    user.type("m");
    for (int i = 0; i < 7; ++i) user.press(Qt::Key_Down);
    EXPECT_TRUE(user.find("result-0")->visibleRegion().isEmpty());
    user.type("e");
    EXPECT_FALSE(user.find("result-0")->visibleRegion().isEmpty());
}

TEST_F(FrameTest, eachFailedSaveIsToldOnce) {
    User& user = open(view<Root>());
    const QString message = "Your changes could not be saved.";
    QFile::remove(shop.path("quelmo_data.json"));
    QDir().mkpath(shop.path("quelmo_data.json/in-the-way"));
    shop->changed();
    EXPECT_FALSE(finished(shop->flush()));
    user.waitToSee(message);
    snack("Something else");
    user.waitUntilGone(message);
    shop->saveQuietly(); // tells again, of the same failure
    settle();
    EXPECT_FALSE(user.sees(message));

    const QString sign = "The latest changes are not saved yet.";
    EXPECT_TRUE(user.sees(sign));
    resize({700, 560});
    EXPECT_TRUE(user.sees(sign));
    EXPECT_TRUE(mayChangeData());
    EXPECT_FALSE(finished(shop->flush())); // the one that still runs
    QDir(shop.path("quelmo_data.json")).removeRecursively();
    EXPECT_TRUE(finished(shop->flush()));
    user.waitUntilGone(sign);
}

TEST_F(FrameTest, aBrokenDataFileIsRestoredOrGivenUpExpressly) {
    shop.addCustomer("Mette Holm");
    finished(shop->exportBackup(shop.path("backup.zip")));
    QFile data(shop.path("quelmo_data.json"));
    finished(shop->flush());
    ASSERT_TRUE(data.resize(data.size() / 2));
    finished(shop->reload());
    ASSERT_TRUE(shop->dataWasLost());

    const auto system = std::exchange(askForFiles, [&](FileQuestion) -> Task<QStringList> {
        co_return QStringList{shop.path("backup.zip")};
    });
    User& user = open(view<Root>());
    startFlow(decideAboutLostData());
    user.click("Start afresh");
    user.click("Cancel"); // not without another word
    EXPECT_TRUE(shop->dataWasLost());
    user.click("Restore a backup…");
    user.waitFor([&] { return !shop->dataWasLost(); }, "the backup to be restored");
    EXPECT_EQ(shop->customers.size(), 1u);
    EXPECT_TRUE(shop->settings.setupDone);
    user.waitUntilGone("Restore a backup…");
    askForFiles = system;
}

TEST_F(FrameTest, aMissingDataFileIsNotCalledUnreadable) {
    finished(shop->addPhoto(shop->createJob({}, {}, "Broken"), "picture", "jpg"));
    finished(shop->flush());
    QFile::remove(shop.path("quelmo_data.json"));
    shop.reopen();
    shop.reopen(); // nobody has decided yet
    store = &*shop;
    User& user = open(view<Root>());
    startFlow(decideAboutLostData());
    user.waitToSee("The shop's data file is missing");
    EXPECT_FALSE(user.sees("unreadable"));
    user.click("Start afresh");
    user.click("Start afresh"); // in the question
    user.waitFor([&] { return !shop->dataWasLost(); });
}

TEST(FrameTextTest, initialsOfAPerson) {
    const struct {
        const char *name, *initials;
    } people[] = {{"  anna   lund ", "AL"},
                  {"bo", "BO"},
                  {"Anna Maria Lund", "AL"},
                  {"", "·"},
                  {"👩‍🔧 Lund", "👩‍🔧L"}};
    for (const auto& p : people) EXPECT_EQ(initials(p.name), p.initials);
}

TEST(FrameTextTest, theBackupIsNamedByItsDay) {
    const Time now = Time::local(2026, 3, 5, 0, 10);
    EXPECT_EQ(backupText({}, now), "Not backed up yet");
    EXPECT_TRUE(backupText(now - std::chrono::minutes(5), now).startsWith("Backed up today"));
    EXPECT_FALSE(backupText(now - std::chrono::minutes(15), now).contains("today"));
}

TEST(UpdateCheckTest, onlyANewerVersionCountsAndOnlyAWebAddressIsOffered) {
    const struct {
        const char* version;
        int newer;
    } versions[] = {{"2.0.1", 1}, {"v2.0.1", 1},  {"2.1", 1},     {"10.0.0", 1}, {"2.0.0-rc1", 1},
                    {"2.0.0", 0}, {"2.0.0+7", 0}, {"2.0.0.9", 0}, {"1.9.9", -1}};
    for (const auto& v : versions)
        EXPECT_EQ(std::clamp(compareVersions(v.version), -1, 1), v.newer) << v.version;

    EXPECT_EQ(
        newerVersionIn(
            R"({"version":"2.1","download":"https://a.example/q","platforms":{"macos":"https://a.example/mac"}})")
            ->url,
        "https://a.example/mac");
    EXPECT_EQ(newerVersionIn(R"({"version":"2.1","download":"https://a.example/q","platforms":[]})")->url,
              "https://a.example/q");
    for (const char* feed : {R"({"version":"2.1"})", R"({"version":"2.1","download":"file:///bin/sh"})"})
        EXPECT_TRUE(newerVersionIn(feed)->url.startsWith("https://quelmo."));
    for (const char* feed : {"", "[]", "<html>", R"({"version":"2.0.0"})", R"({"version":null})"})
        EXPECT_FALSE(newerVersionIn(feed)) << feed;
}

TEST(UiPrefsTest, keepsThisComputersChoicesAndToleratesAnyFile) {
    QTemporaryDir folder;
    UiPrefs prefs;
    prefs.load(folder.path());
    prefs.setSidebarHidden(true);
    prefs.setBackupCopyDir("  /Volumes/Disk ");
    prefs.setSidebarHidden(false);
    const auto text = [&] {
        QFile file(folder.filePath("ui_prefs.json"));
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
    };
    const QByteArray wanted =
        R"({"sidebarHidden":false,"detailsHidden":false,"backupCopyDir":"/Volumes/Disk"})";
    EXPECT_TRUE(eventually([&] { return text() == wanted; })) << text().toStdString();

    for (const char* broken : {"[1]", "{\"sidebarHidden\":\"yes\"}", "{"}) {
        QFile file(folder.filePath("ui_prefs.json"));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(broken);
        file.close();
        prefs.load(folder.path());
        EXPECT_FALSE(prefs.sidebarHidden());
        EXPECT_EQ(prefs.backupCopyDir(), "");
    }
}
