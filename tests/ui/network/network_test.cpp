#include "network/discovery.h"
#include "network/shop_link.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/root.h"
#include "ui/shop/open.h"
#include "util/files.h"

// The shop's main computer as people use it, and another computer that wants to join.
class NetworkTest : public ScreenTest {
protected:
    NetworkTest() {
        if (ownAddresses().isEmpty()) ownAddresses = [] { return QStringList{"127.0.0.1"}; }; // on a train
        shop->settings.setupDone = true;
        shopLink = &link;
        finished(link.start());
        finished(bench.start());
    }
    ~NetworkTest() override {
        store = &*shop;
        shopLink = &link;
        finished(bench.close());
        finished(link.close());
        user.reset();
        window.reset();
        shopLink = nullptr;
    }

    // What the other computer does with the six digits on the screen here.
    Task<> join() {
        JoinInvite invite = finished(link.addDevice());
        invite.addresses = QStringList{"127.0.0.1"};
        return bench.join(invite, "Bench Mac", [this](const QString& shown) { digits = shown; });
    }

    void letIn() {
        auto joining = join();
        ASSERT_TRUE(eventually([&] { return !link.view().joiningDigits.isEmpty(); }));
        finished(link.answerJoin(true));
        finished(std::move(joining));
    }
    // The screens are those of the other computer from now on.
    void sitAtBench() {
        store = &*benchShop;
        shopLink = &bench;
    }

    ShopLink link{*shop};
    TestShop benchShop;
    ShopLink bench{*benchShop};
    QString digits;
};

TEST_F(NetworkTest, theOwnerLetsAComputerInAndRemovesIt) {
    User& user = open(view<Root>());
    EXPECT_FALSE(user.find("status-dot")); // one computer alone has nothing to say
    openPage(settingsPage);
    user.click("add-device");
    user.click("Continue");
    user.waitToSee("Valid for 10 minutes");
    expectEveryoneCanUse(*window);
    user.click("Done");

    shop->settings.staff["Anna"].owner = true;
    finished(shop->setPin("Anna", "1234"));
    shop->settings.staffLock = true;
    shop->settings.recoveryHash = "known";
    shop->signedIn = "Anna";
    auto joining = join();
    user.waitToSee("Bench Mac wants to join");
    EXPECT_TRUE(user.sees(digits));
    user.click("Allow");
    expectEveryoneCanUse(*window);
    user.fill("Owner PIN", "4321");
    user.click("Allow");
    user.waitToSee("Wrong PIN");
    EXPECT_TRUE(link.devices().empty());
    user.fill("Owner PIN", "1234");
    user.click("Allow");
    finished(std::move(joining));
    user.waitToSee("1 device connected");
    user.waitUntilGone("Bench Mac wants to join");
    user.click("Start with the computer");
    EXPECT_FALSE(shop->settings.startWithComputer);

    resize({800, 600});
    openSettings(SettingsTopic::shop);
    user.click("Show the addresses");
    if (const auto address = link.address()) { // else this computer is in no network
        EXPECT_TRUE(user.sees(*address + "/d/" + shop->settings.displayToken + "/checkin"));
        user.screenshot("customer-screens");
        expectEveryoneCanUse(*window);
        user.click("Close");
    }
    user.hover("Remove");
    user.screenshot("shop-network-narrow");
    expectEveryoneCanUse(*window);
    user.click("Remove");
    user.click("Remove");
    user.waitToSee("No devices yet.");
    EXPECT_TRUE(eventually([&] { return bench.view().role == LinkRole::solo; }));

    auto again = join();
    user.waitToSee("Bench Mac wants to join");
    finished(link.answerJoin(true));
    finished(std::move(again));
    user.waitToSee("1 device connected");
}

// The language of the shop, or another size, builds the window anew while the shop still opens.
TEST_F(NetworkTest, theMainComputerHearsOfWhoeverWantsToJoinHoweverItsWindowBegan) {
    store = nullptr;
    shopLink = nullptr;
    User& user = open(view<Root>());
    store = &*shop;
    window->renew();
    EXPECT_FALSE(user.find("shell-toolbar"));
    shopLink = &link;
    showOpenedStore();
    auto joining = join();
    user.waitToSee("Bench Mac wants to join");
    user.click("Allow");
    finished(std::move(joining));
    user.waitToSee("1 device");

    // An invitation stays on the screen while a computer that is known comes back.
    finished(bench.close());
    ASSERT_TRUE(eventually([&] { return !link.view().devices; }));
    openPage(settingsPage);
    user.click("add-device");
    user.waitToSee("Valid for 10 minutes");
    finished(bench.start());
    ASSERT_TRUE(eventually([&] { return link.view().devices == 1; }));
    EXPECT_TRUE(user.sees("Valid for 10 minutes"));
}

TEST_F(NetworkTest, whoGivesUpIsNoLongerAskedAbout) {
    User& user = open(view<Root>());
    auto joining = join();
    user.waitToSee("Bench Mac wants to join");
    bench.cancelJoin();
    EXPECT_THROW(finished(std::move(joining)), JoinError);
    user.waitUntilGone("Bench Mac wants to join");
    EXPECT_TRUE(link.devices().empty());
}

TEST_F(NetworkTest, aMemberLeavesWhatConcernsEveryComputerToTheMainOne) {
    letIn();
    sitAtBench();
    User& user = open(view<Root>());
    user.waitToSee("Connected");
    openSettings(SettingsTopic::backup);
    for (const char* button : {"Restore backup", "Erase all data"}) {
        user.click(button);
        user.waitToSee("This is done on the shop's main computer.");
    }
}

TEST_F(NetworkTest, theRecoveryCodeTypedAtAMemberOpensTheWholeShop) {
    letIn();
    shop->settings.defaultTechnician = "Bo";
    shop->settings.staff["Anna"].owner = true;
    shop->settings.staffLock = true;
    const QString code = finished(shop->createRecoveryCode());
    finished(shop->setPin("Anna", "1234"));
    ASSERT_TRUE(eventually([&] { return benchShop->locked(); }));
    sitAtBench();
    User& user = open(view<Root>());
    user.click("Forgot your PIN?");
    user.fill("Recovery code", code);
    user.click("Unlock");
    EXPECT_TRUE(eventually([&] { return !shop->lockEnabled(); }));
    EXPECT_FALSE(benchShop->locked());
    // Nobody typed a PIN: when the lock comes back, it holds here too.
    EXPECT_TRUE(eventually([&] { return !benchShop->signedIn; }));
}

TEST_F(NetworkTest, whatAnOwnerSetAtAMemberStaysWhenSomebodyElseGoesOnThere) {
    letIn();
    shop->settings.staff["Anna"].owner = true;
    shop->settings.staff["Bo"].permissions = {};
    shop->settings.staffLock = true;
    finished(shop->setPin("Anna", "1234"));
    finished(shop->setPin("Bo", "5678"));
    ASSERT_TRUE(
        eventually([&] { return !benchShop->settings.staff.value(QString("Bo")).pinHash.isEmpty(); }));
    finished(link.close());
    const auto save = [&](const char* name, const char* pin, auto change) {
        ASSERT_TRUE(finished(benchShop->signIn(name, pin)));
        {
            const AppStore::Edit edit(*benchShop);
            change(benchShop->settings);
        }
        finished(benchShop->flush());
        benchShop->signOut();
    };
    save("Anna", "1234", [](AppSettings& settings) { settings.phone = "112"; });
    save("Bo", "5678", [](AppSettings& settings) { settings.checkInDraft.json = R"({"problem":"Hums"})"; });
    finished(link.start());
    EXPECT_TRUE(eventually([&] { return !shop->settings.checkInDraft.json.empty(); }));
    EXPECT_EQ(shop->settings.phone, "112");
}

TEST_F(NetworkTest, whoeverWorksAtAMemberKeepsTheirOwnChoicesButChangesNoOtherSettings) {
    letIn();
    const auto bo = [](TestShop& at) { return at->settings.staff.value(QString("Bo")); };
    shop->settings.staff["Anna"].owner = true;
    shop->settings.staff["Bo"].permissions = {};
    shop->settings.staffLock = true;
    finished(shop->setPin("Anna", "1234"));
    finished(shop->setPin("Bo", "5678"));
    ASSERT_TRUE(eventually([&] { return !bo(benchShop).pinHash.isEmpty(); }));
    ASSERT_TRUE(finished(benchShop->signIn("Bo", "5678")));
    sitAtBench();
    User& user = open(view<Root>());
    openPage(todayPage);
    benchShop->settings.checkInDraft.json = R"({"problem":"Hums"})";
    benchShop->settings.staff["Bo"].owner = true;
    user.click("Counter");
    EXPECT_TRUE(eventually([&] { return bo(shop).todayView == TodayView::counter; }));
    EXPECT_TRUE(eventually([&] { return !bo(benchShop).owner; }));
    EXPECT_EQ(bo(benchShop).todayView, TodayView::counter);
    EXPECT_EQ(shop->settings.checkInDraft.json, R"({"problem":"Hums"})");
}

TEST_F(NetworkTest, aMemberThatLostItsDataSaysSoUntilTheCopyComes) {
    letIn();
    finished(bench.close());
    finished(link.close());
    benchShop->expectData();
    finished(bench.start());
    sitAtBench();
    User& user = open(view<Root>());
    user.waitToSee("Waiting for the shop's data");
    user.waitToSee("Main computer is off");
    resize({800, 600});
    user.screenshot("awaited-shop");
    finished(link.start());
    user.waitToSee("Connected");
    EXPECT_FALSE(user.sees("Waiting for the shop's data"));
}

TEST_F(NetworkTest, whoWorkedAtARemovedComputerIsToldWhy) {
    letIn();
    sitAtBench();
    User& user = open(view<Root>());
    user.waitToSee("Connected");
    finished(link.removeDevice(QString::fromStdString(link.devices().at(0).id)));
    user.waitToSee("Open my workshop");
    EXPECT_TRUE(user.sees("This device was removed from the shop."));
    user.screenshot("removed");
}

TEST_F(NetworkTest, aMemberWhoseMainComputerIsGoneLeavesTheShop) {
    const QString customer = shop->upsertCustomer({.name = "Bo"})->id;
    letIn();
    sitAtBench();
    User& user = open(view<Root>());
    user.waitToSee("Connected");
    openSettings(SettingsTopic::shop);
    EXPECT_FALSE(user.sees("Leave this shop"));
    finished(link.close());
    user.waitToSee("Leave this shop");
    user.screenshot("leave-shop-panel");
    expectEveryoneCanUse(*window);
    user.click("Leave this shop");
    user.screenshot("leave-shop");
    resize({800, 600});
    user.screenshot("leave-shop-narrow");
    expectEveryoneCanUse(*window);
    user.click("Leave");
    user.waitToSee("This device works on its own now.");
    EXPECT_TRUE(benchShop->customer(customer));
    EXPECT_TRUE(user.sees("Join my shop"));
    user.click("add-device");
    user.click("Continue");
    user.waitToSee("Valid for 10 minutes");
}

// Its main computer moved to another network, and nobody answers there.
TEST_F(NetworkTest, aMemberThatLostItsMainComputerAsksForTheCode) {
    const LinkState lost{.role = LinkRole::member,
                         .shopId = "another shop",
                         .mainName = "Office iMac",
                         .deviceId = "bench",
                         .deviceKey = QByteArray(32, 'k'),
                         .mainAddresses = {"203.0.113.5"}};
    writeFile(benchShop.path("shop_link.json"), QByteArray::fromStdString(lost.text()));
    finished(bench.start());
    const JoinInvite other = finished(link.addDevice());
    benchShop->settings.setupDone = true;
    sitAtBench();
    User& user = open(view<Root>());
    ASSERT_TRUE(eventually([&] { return bench.view().connection == LinkStatus::needsCode; }));
    user.click("status-dot");
    user.waitToSee("Scan the code on the main computer again.");
    user.click("Type the code");
    user.click("Connect");
    user.waitToSee("Type the 6 digits shown on the main computer.");
    user.fill("6-digit code", other.code.left(3) + ' ' + other.code.mid(3));
    expectEveryoneCanUse(*window);
    user.screenshot("link-needs-code");
    user.click("Connect");
    user.waitToSee("This code is for a different shop.");
}
