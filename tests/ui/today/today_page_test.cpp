#include "data/demo_data.h"
#include "data/today_prefs.h"
#include "network/shop_link.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/frame/shell.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/theme.h"
#include "ui/shop/open.h"
#include "ui/shop/ui_prefs.h"

#include <QFile>

using namespace std::chrono_literals;

namespace {

// The program on a busy day.
class TodayPageTest : public ScreenTest {
protected:
    TodayPageTest() {
        uiPrefs().load(shop.path(""));
        shop->settings.businessName = "Havnens Værksted";
    }

    struct Given {
        JobStatus status;
        std::optional<Time> promisedAt = {}, readyAt = {};
        double price = 0;
        QString technician = "Anna";
    };
    Ref<Job> addJob(const QString& customer, const QString& device, Given given) {
        const Ref<Customer> owner = shop->upsertCustomer({.name = customer, .phone = "+45 12 34 56 78"});
        const Ref<Device> brought = shop->upsertDevice({.customerId = owner->id, .model = device});
        const auto job = shop->createJob(owner->id, brought->id, "Does not turn on");
        if (given.price)
            shop->addLine(job, {.description = "New screen", .qty = 1, .unitPrice = given.price});
        Job& now = shop.change(job);
        now.status = given.status, now.technician = given.technician;
        now.promisedAt = given.promisedAt, now.readyAt = given.readyAt;
        if (given.status == JobStatus::awaitingApproval) now.quoteSentAt = shop.now - 4 * 24h;
        return shop->stored(job);
    }
    void fillShop() {
        const Time now = shop.now;
        addJob("Café Solsikken", "Lenovo ThinkPad T14", {JobStatus::repairing, now - 24h});
        addJob("Camilla Friis", "Apple MacBook Pro 14", {JobStatus::repairing, now - 1h, {}, 0, "Emil Dahl"});
        addJob("Henrik Toft", "Bose SoundLink Mini", {JobStatus::ready, {}, now - 34 * 24h, 450});
        addJob("Sofie Lind", "Apple Watch 7", {JobStatus::ready, now + 3h, now - 6 * 24h, 1250});
        addJob("Anton Kjær", "DJI Mini 3", {JobStatus::ready, {}, now - 3 * 24h});
        addJob("Birgit Ravn", "Canon EOS 80D", {JobStatus::awaitingApproval, {}, {}, 1495});
        addJob("Maria Skov", "Google Pixel 7", {JobStatus::awaitingApproval, {}, {}, 1199, "Bo"});
        addJob("Ida Krogh", "Sony PlayStation 5", {JobStatus::diagnosing, now + 5h, {}, 0, "Sara Noor"});
        addJob("Line Bruun", "Nintendo Switch", {JobStatus::intake, {}, {}, 0, ""});
        shop->addTodayNote("Count the till with Emil", now + 7h);
        shop->addSelfCheckIn({.name = "Nadia Bech",
                              .phone = "+45 12 34 56 90",
                              .brand = "Samsung",
                              .model = "Galaxy A54",
                              .problem = "The screen stays black after a fall"});
        const Ref<Customer> munk = shop->upsertCustomer({.name = "Lars Munk", .email = "lars@example.com"});
        shop->addAppointment(now + 4h, munk->id, {}, 15, "Wants a price for a new screen");
        shop->addAppointment(now + 48h, munk->id, {}, 30, "Left side is silent");
        for (int day = 0; day < 21; ++day) {
            shop.now = now - day * 24h;
            if (day % 4 != 3)
                shop->createSale(
                    {{.description = "Cable", .qty = 1, .unitPrice = 900.0 + 613 * ((day * 7) % 11)}},
                    "Cash");
        }
        shop.now = now;
        shop->settings.monthlyGoal = 110000;
        shop->settings.gettingStartedDismissed = true;
    }
    User& open(QSize size = {1440, 900}) {
        ScreenTest::open(view<Shell>(), size);
        openPage(todayPage);
        settle();
        return *user;
    }
};

} // namespace

TEST_F(TodayPageTest, everybodyCanUseEachView) {
    fillShop();
    User& user = open();
    for (const TodayView shown : {TodayView::bench, TodayView::counter, TodayView::owner}) {
        setTodayView(*shop, shown); // the sidebar has pages of the same names
        settle();
        const QString view = labelOf(shown);
        user.screenshot("today-" + view);
        expectEveryoneCanUse(*window);
        resize({800, 600});
        EXPECT_EQ(user.cutTexts(), QStringList());
        resize({800, 5000});
        user.screenshot("today-narrow-" + view);
        resize({1440, 2700});
        if (user.find("money-chart")) user.hover("money-chart");
        user.screenshot("today-whole-" + view);
        resize({1440, 900});
    }
}

TEST_F(TodayPageTest, largeLettersFitWindowsOfEveryWidth) {
    fillShop();
    theme::setTextScale(1.15);
    User& user = open();
    for (const int width : {800, 900, 1100, 1440}) {
        resize({width, 800});
        EXPECT_EQ(user.cutTexts(), QStringList()) << width;
    }
    theme::setTextScale(1);
}

TEST_F(TodayPageTest, anEmptyShopLeadsOn) {
    User& user = open();
    user.screenshot("today-empty");
    expectEveryoneCanUse(*window);
    EXPECT_TRUE(user.sees("Nothing urgent."));
    EXPECT_TRUE(user.sees("1 of 5 done"));
    user.click("Or look around with sample data first");
    user.waitToSee("You are looking at sample data. Remove it when you are ready to start.");
    EXPECT_TRUE(user.sees("1 of 5 done")); // samples don't count
    user.click("Hide");
    user.waitUntilGone("Get ready");
    user.click("Remove sample data");
    user.click("Remove");
    user.waitFor([&] { return shop->customers.empty(); });
}

TEST_F(TodayPageTest, paymentsOfAnEarlierWeekAreShownWithoutWordsAcrossThem) {
    shop->createSale({{.description = "Cable", .qty = 1, .unitPrice = 99}}, "Card");
    shop.now = shop.now + 16 * 24h;
    User& user = open();
    EXPECT_TRUE(user.find("money-chart"));
    EXPECT_FALSE(user.sees("No payments yet"));
    expectEveryoneCanUse(*window);
}

TEST_F(TodayPageTest, collectingLeadsToTheOneThatIsReadyOrToAllOfThem) {
    User& user = open();
    user.click("today-collect");
    user.waitToSee("Nothing waiting to be collected.");
    const auto job = addJob("Anton", "DJI Mini 3", {JobStatus::ready, {}, shop.now});
    shop->changed();
    settle();
    user.click("today-collect");
    user.waitToSee("Collect " + job->number);
    user.press(Qt::Key_Escape);
    user.waitUntilGone("Collect " + job->number);
    fillShop();
    shop->changed();
    settle();
    user.click("today-collect");
    user.waitFor([&] { return !user.find("Apple Watch 7")->visibleRegion().isEmpty(); });
}

TEST_F(TodayPageTest, aNewDayBeginsByItself) {
    shop.now = Time::local(2026, 3, 28, 23, 59, 59, 900'000); // the next day has 23 hours
    shop->addTodayNote("Water the plants", shop.now - 1h);
    User& user = open();
    EXPECT_TRUE(user.sees("Water the plants"));
    EXPECT_TRUE(user.sees("Good evening"));
    shop.now = Time::local(2026, 3, 29, 0, 0, 0, 10'000);
    user.waitUntilGone("Water the plants");
    EXPECT_TRUE(user.sees("Working late"));
    EXPECT_TRUE(user.sees("29.03.2026"));
}

TEST_F(TodayPageTest, theBellCountsAnewAtMidnight) {
    shop.now = Time::local(2026, 3, 5, 23, 59, 59, 900'000);
    addJob("Camilla Friis", "Phone", {JobStatus::repairing, shop.now - 1h});
    User& user = open();
    EXPECT_FALSE(user.find("Needs attention: 1"));
    shop.now = Time::local(2026, 3, 6, 0, 0, 0, 10'000);
    user.waitFor([&] { return user.find("Needs attention: 1"); });
}

TEST_F(TodayPageTest, theHourThatComesTwiceIsAsCalmAsAnyOther) {
    shop.now = Time::local(2026, 10, 25, 2, 30) + 1h; // once more half past two
    int minutes = 0;
    const EachMinute minute([&] { ++minutes; });
    EXPECT_FALSE(eventually([&] { return minutes > 0; }, 100));
}

TEST_F(TodayPageTest, whoMayNotSeeMoneySeesNone) {
    fillShop();
    finished(shop->setPin("Anna", "1234"));
    shop->settings.staff["Anna"].owner = true;
    finished(shop->setPin("Bo", "5678"));
    shop->settings.staffLock = true;
    shop->signedIn = "Bo";
    User& user = open();
    EXPECT_TRUE(user.sees("Good morning, Bo"));
    EXPECT_FALSE(user.find("Owner"));
    EXPECT_TRUE(user.sees("My bench"));
    user.click("Counter");
    for (const char* money : {"Money in today", "Money in, last 14 days", "Monthly goal"})
        EXPECT_FALSE(user.sees(money)) << money;
}

TEST_F(TodayPageTest, notesAreAddedTickedAndRemoved) {
    User& user = open();
    user.click("today-add-note");
    expectEveryoneCanUse(*window);
    user.type("Order screens\n");
    user.waitToSee("Order screens");
    ASSERT_EQ(shop->todayNotes.size(), 1u);
    const QString id = shop->todayNotes[0]->id;
    EXPECT_EQ(shop->todayNotes[0]->at, Time::local(2026, 3, 5, 11)); // the next full hour
    user.click("tick-" + id);
    user.waitToSee("1 of 1 done");
    user.click("remove-" + id);
    user.click("Remove");
    user.waitToSee("Nothing planned for today");
}

TEST_F(TodayPageTest, theGoalIsSetAndTakenAway) {
    User& user = open();
    user.click("Set a goal");
    user.type("1.500,5\n");
    user.waitToSee("Monthly goal");
    EXPECT_EQ(shop->settings.monthlyGoal, 1500.5);
    user.click("Change");
    user.screenshot("goal");
    expectEveryoneCanUse(*window);
    user.click("Remove goal");
    user.waitToSee("Set a goal");
}

TEST_F(TodayPageTest, aSelfCheckInBecomesAJobOnce) {
    fillShop();
    User& user = open();
    const size_t before = shop->jobs.size();
    user.click("Create the job");
    user.waitFor([&] { return shop->jobs.size() == before + 1; });
    EXPECT_TRUE(shop->waitingSelfCheckIns().empty());
}

TEST_F(TodayPageTest, theBellCountsAndLeadsOn) {
    fillShop();
    User& user = open();
    user.click("attention-bell");
    expectEveryoneCanUse(*window);
    user.screenshot("bell");
    user.click("2 quotes are waiting for the customer");
    user.waitToSee("Birgit Ravn · Does not turn on");
}

TEST_F(TodayPageTest, anAppointmentIsChangedRemindedAndBecomesAJob) {
    fillShop();
    const auto booked = [&] { return shop->appointments[0]; };
    User& user = open();
    user.click("More");
    user.click("Change");
    expectEveryoneCanUse(*window);
    user.screenshot("appointment-change");
    user.fill("Reason", "  ");
    user.click("Length");
    user.click("45 min");
    user.click("Save");
    user.waitFor([&] { return booked()->minutes == 45; });
    EXPECT_EQ(booked()->reason, "");

    user.click("Send a reminder");
    EXPECT_FALSE(user.find("SMS")); // no number
    user.screenshot("appointment-reminder");
    user.click("Copy");
    user.waitToSee("45 min · reminded");

    const Ref<Device> device =
        shop->upsertDevice({.customerId = booked()->customerId, .model = "Sony WH-1000XM4"});
    shop.change(booked()).deviceId = device->id;
    user.click("Customer is here: start the job");
    user.waitFor([&] { return booked()->jobId.has_value(); });
    EXPECT_EQ(shop->job(*booked()->jobId)->deviceId, device->id);
}

TEST_F(TodayPageTest, aReminderGoesOutOnceHoweverSlowTheServer) {
    TestMailServer mail;
    mail.thinks = 300ms;
    shop->settings.smtpHost = "mail.example", shop->settings.smtpUser = "shop@mail.example";
    shop->settings.smtpPassword = "secret";
    const Ref<Customer> guest = shop->upsertCustomer({.name = "Mette Holm", .email = "mette@mail.example"});
    shop->addAppointment(shop.now + 4h, guest->id, {}, 15, "Broken screen");
    User& user = open();
    user.click("Send a reminder");
    user.click("Email");
    user.waitUntilGone("Appointment reminder");
    user.click("Send a reminder");
    user.waitToSee("Sending email");
    user.waitToSee("15 min · reminded");
    EXPECT_EQ(mail.messages.size(), 1);
    user.click("Send a reminder"); // once more, if somebody wants that
    user.waitToSee("Appointment reminder");
}

TEST_F(TodayPageTest, aNeglectedShopStaysCalm) {
    for (int i = 0; i < 2000; ++i)
        addJob("Customer " + QString::number(i), "Phone", {JobStatus::repairing, shop.now - 24h});
    User& user = open();
    user.screenshot("today-neglected");
    EXPECT_TRUE(user.sees("+1996 more"));
    EXPECT_TRUE(user.sees("99+") || user.find("Needs attention: 99+"));
}

// What another computer sold without the main one has its real number now.
TEST_F(TodayPageTest, receiptsAreSentAndTickedOff) {
    const auto job = addJob("Nordhavn School", "iPad Air 4", {JobStatus::ready, {}, shop.now, 450});
    shop->issueInvoice(job);
    const QString invoice = *shop->job(job->id)->invoiceNumber;
    const QString receipt =
        shop->createSale({{.description = "Cable", .qty = 1, .unitPrice = 90}}, "Card")->number;
    QFile state(shop.path("shop_link.json"));
    ASSERT_TRUE(state.open(QFile::WriteOnly));
    state.write(QString(R"({"role":"main","toSend":["%1","%2","%1","R-1"]})").arg(invoice, receipt).toUtf8());
    state.close();
    ShopLink link(*shop);
    finished(link.start());
    shopLink = &link;

    User& user = open();
    user.waitToSee("3 receipts to send");
    EXPECT_TRUE(user.sees("Nordhavn School · +45 12 34 56 78"));
    EXPECT_TRUE(user.sees("Receipt R-1"));
    expectEveryoneCanUse(*window);
    user.screenshot("receipts-to-send");
    user.click("Share");
    user.waitToSee("Show in folder");
    user.press(Qt::Key_Escape);
    user.waitUntilGone("Show in folder");
    user.click("Mark as sent");
    user.waitToSee("2 receipts to send");
    EXPECT_FALSE(link.view().toSend.contains(invoice));

    this->user.reset();
    window.reset();
    finished(link.close());
    shopLink = nullptr;
}
