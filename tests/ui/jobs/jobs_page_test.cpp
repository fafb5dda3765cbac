#include "data/job_lists.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/shell.h"
#include "ui/frame/shortcuts.h"
#include "ui/jobs/job_board.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/open.h"
#include "ui/shop/promised_date.h"
#include "ui/shop/ui_prefs.h"

using namespace std::chrono_literals;

namespace {

// A shop whose jobs page is open in a wide window.
class JobsPageTest : public ScreenTest {
protected:
    JobsPageTest() { uiPrefs().load(shop.path("")); }

    Ref<Job> addJob(const QString& customer, JobStatus status = JobStatus::intake) {
        const Ref<Customer> owner = shop.addCustomer(customer);
        shop.now = shop.now + 1min;
        const auto job = shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken");
        shop.change(job).status = status;
        return shop->stored(job);
    }
    User& open(QSize size = {1440, 900}) {
        ScreenTest::open(view<Shell>(), size);
        openPage(jobsPage);
        settle();
        return *user;
    }
    QString lateCount() const { // in the sidebar
        const QStringList texts = user->texts();
        return texts.value(texts.indexOf("Late") + 1);
    }
    QString selected() {
        const Ref<Job> job = focusedJob().job();
        return job ? shop->customer(job->customerId)->name : QString();
    }
};

} // namespace

TEST_F(JobsPageTest, theListIsWalkedFromTheSearchFieldOn) {
    for (const char* name : {"Clara", "Bo", "Anna"}) addJob(name); // the last one comes first
    User& user = open();
    user.press(Qt::Key_Down); // as soon as the page is there
    EXPECT_EQ(selected(), "Anna");
    for (const char* arrangement : {"Board", "Schedule", "List"}) {
        user.click(arrangement);
        expectEveryoneCanUse(*window);
    }
    user.click("jobs-search");
    user.press(Qt::Key_Down);
    EXPECT_EQ(selected(), "Anna");
    expectEveryoneCanUse(*window); // with its details
    user.click("jobs-search");
    user.press(Qt::Key_Down);
    user.press(Qt::Key_Up);
    EXPECT_EQ(selected(), "Anna");
    for (int i = 0; i < 3; ++i) user.press(Qt::Key_Down);
    EXPECT_EQ(selected(), "Clara");
    user.click("Close job details");
    user.press(Qt::Key_Down); // the arrows go on
    EXPECT_EQ(selected(), "Anna");

    user.fill("jobs-search", "bo");
    EXPECT_EQ(selected(), ""); // filtered away
    EXPECT_FALSE(user.find("Close job details"));
    user.type("\n");
    EXPECT_EQ(selected(), "Bo");
    user.scan("jobs-search", "clara");
    EXPECT_EQ(selected(), "Clara");
}

TEST_F(JobsPageTest, aLongListFollowsTheSelection) {
    for (int i = 0; i < 60; ++i) addJob("Customer " + QString::number(i));
    User& user = open();
    user.click("jobs-search");
    for (int i = 0; i < 40; ++i) user.press(Qt::Key_Down);
    EXPECT_EQ(selected(), "Customer 20");
    user.waitFor([&] {
        const QWidget* tile = user.find("Customer 20 · Broken");
        return tile && !tile->visibleRegion().isEmpty();
    });
}

TEST_F(JobsPageTest, theListStaysInPlaceWhenAJobIsClicked) {
    for (int i = 0; i < 60; ++i) addJob("Customer " + QString::number(i));
    User& user = open();
    const auto place = [&] { return user.find("Customer 58 · Broken")->mapTo(window.get(), QPoint()); };
    const QPoint before = place();
    user.click("Customer 58 · Broken");
    QTest::qWait(250); // as long as the page would glide
    EXPECT_EQ(selected(), "Customer 58");
    EXPECT_EQ(place().y(), before.y());
}

TEST_F(JobsPageTest, chipsAndRequestsFilterAndASearchLooksEverywhere) {
    addJob("Intake");
    addJob("Waiting", JobStatus::awaitingApproval);
    addJob("Ready", JobStatus::ready);
    addJob("Gone", JobStatus::collected);
    shop.change(addJob("Late", JobStatus::repairing)).promisedAt = shop.now - 1h;
    User& user = open();
    const auto shown = [&] {
        QStringList names;
        for (const char* name : {"Intake", "Waiting", "Ready", "Gone", "Late"})
            if (user.sees(QString(name) + " · Broken")) names << name;
        return names.join(' ');
    };
    EXPECT_TRUE(user.sees("4 open · 5 total"));
    EXPECT_EQ(shown(), "Intake Waiting Ready Late");
    user.click("Closed");
    EXPECT_EQ(shown(), "Gone");
    user.click("Needs you now");
    EXPECT_EQ(shown(), "Late");

    user.click("sidebar-list-waiting");
    EXPECT_EQ(shown(), "Waiting");
    user.fill("jobs-search", "gone");
    EXPECT_EQ(shown(), "Gone");
    user.click("sidebar-list-late");
    EXPECT_EQ(shown(), "Late");
    EXPECT_EQ(user.valueOf("jobs-search"), "");
    user.click("Clear"); // back to the chip chosen before
    EXPECT_EQ(shown(), "Waiting");

    user.fill("jobs-search", "nobody");
    user.click("Clear search");
    EXPECT_EQ(shown(), "Waiting");
}

TEST_F(JobsPageTest, aCardDroppedOnAnotherColumnMovesItsJobOnAfterTheQuestionsItNeeds) {
    const auto job = addJob("Mette");
    const auto quoted = addJob("Bo", JobStatus::diagnosing);
    shop->addLine(quoted, {.description = "Screen", .unitPrice = 900});
    User& user = open({1800, 900});
    user.click("Board");

    user.drag(job->number, "column-diagnosing");
    EXPECT_EQ(shop->stored(job)->status, JobStatus::diagnosing);

    user.drag(job->number, "column-intake");
    user.click("Cancel");
    EXPECT_EQ(shop->stored(job)->status, JobStatus::diagnosing);

    user.drag(quoted->number, "column-repairing");
    user.click("Not yet");
    EXPECT_EQ(shop->stored(quoted)->status, JobStatus::diagnosing);
    user.drag(quoted->number, "column-ready");
    user.waitToSee("Yes, start the repair");
    user.press(Qt::Key_Return);
    user.waitFor([&] { return shop->stored(quoted)->status == JobStatus::ready; });
    EXPECT_TRUE(shop->stored(quoted)->approved);
}

TEST_F(JobsPageTest, theScheduleGroupsOpenJobsByThePromisedDay) {
    const Time today = shop.now.startOfDay();
    shop.change(addJob("Yesterday")).promisedAt = today - 7h;
    shop.change(addJob("Midnight")).promisedAt = today;
    shop.change(addJob("Tonight")).promisedAt = today + 17h;
    shop.change(addJob("Soon")).promisedAt = today + 24h;
    shop.change(addJob("InAWeek")).promisedAt = today + 7 * 24h;
    addJob("Never");
    shop.change(addJob("Gone", JobStatus::collected)).promisedAt = today;
    User& user = open();
    user.click("Schedule");
    QStringList order;
    const QStringList texts = user.texts();
    for (const QString& text : texts.mid(texts.lastIndexOf("Schedule"))) // the sidebar has words of its own
        for (const char* wanted : {"Overdue", "Today", "This week", "Later", "No date promised", "Yesterday",
                                   "Midnight", "Tonight", "Soon", "InAWeek", "Never", "Gone"})
            if (text == wanted || text == QString(wanted) + " · Anna") order << wanted;
    EXPECT_EQ(order.join(' '), "Overdue Yesterday Today Midnight Tonight This week Soon Later InAWeek "
                               "No date promised Never");
}

TEST_F(JobsPageTest, aNewDayBeginsByItself) {
    shop.change(addJob("Tomorrow")).promisedAt = Time::local(2026, 3, 6, 12);
    shop.change(addJob("Tonight")).promisedAt = Time::local(2026, 3, 6);
    shop.now = Time::local(2026, 3, 5, 23, 59, 59, 900'000);
    User& user = open();
    user.click("Schedule");
    EXPECT_TRUE(user.sees("This week"));
    EXPECT_EQ(lateCount(), "0");
    shop.now = Time::local(2026, 3, 6, 0, 0, 0, 10'000);
    user.waitUntilGone("This week");
    user.waitFor([&] { return lateCount() == "1"; });
}

TEST_F(JobsPageTest, aJobIsOpenedByTheCodeOnItsLabel) {
    const auto job = addJob("Mette", JobStatus::collected);
    shop.change(addJob("Bo")).formerNumber = "T-1A2B-7";
    User& user = open();
    openJobByCode(" " + job->number.toLower() + " ");
    settle();
    EXPECT_EQ(selected(), "Mette"); // although the list showed open jobs only
    openJobByCode("t-1a2b-7");
    settle();
    EXPECT_EQ(selected(), "Bo");
    shop.change(job).invoiceNumber = addJob("Ida")->number; // both series have one prefix
    openJobByCode(*shop->job(job->id)->invoiceNumber);
    settle();
    EXPECT_EQ(selected(), "Ida");
    openJobByCode(job->id.toUpper() + "!");
    EXPECT_TRUE(user.sees("No job found for \"" + job->id.toUpper() + "!\""));
}

TEST_F(JobsPageTest, theLatestOfAJobIsNotAboutAnInvoiceWithItsNumber) {
    shop->settings.jobPrefix.clear();
    const auto job = addJob("Mette");
    shop->issueInvoice(addJob("Bo"));
    User& user = open();
    user.click("Mette · Broken");
    user.waitToSee("Latest");
    const QString all = user.texts().join('\n');
    EXPECT_TRUE(all.contains("Job " + job->number + " created"));
    EXPECT_FALSE(all.contains("Invoice INV-" + job->number));
}

TEST_F(JobsPageTest, withoutRoomForDetailsATapOpensTheJob) {
    const auto job = addJob("Mette", JobStatus::repairing);
    User& user = open({1279, 900});
    user.click("Mette · Broken");
    user.waitToSee("Repaired and tested?");
    EXPECT_TRUE(user.sees(job->number));
}

TEST_F(JobsPageTest, theMenusActOnTheSelectedJob) {
    const auto waiting = addJob("Waiting", JobStatus::awaitingApproval);
    const auto inRepair = addJob("InRepair", JobStatus::repairing);
    User& user = open();
    user.click("Waiting · Broken");
    user.press(appKey(Qt::Key_R));
    EXPECT_EQ(shop->stored(waiting)->status, JobStatus::awaitingApproval);
    user.press(detailsKey());
    EXPECT_FALSE(user.find("Close job details"));
    user.press(detailsKey());
    EXPECT_EQ(selected(), "Waiting");
    user.click("InRepair · Broken");
    user.press(appKey(Qt::Key_R));
    EXPECT_EQ(shop->stored(inRepair)->status, JobStatus::ready);
    user.click("Board");
    EXPECT_EQ(selected(), "");
}

TEST_F(JobsPageTest, aPromisedDayIsFiveInTheAfternoon) {
    const auto job = addJob("Mette");
    User& user = open();
    startFlow(pickPromisedDate(job->id));
    user.press(Qt::Key_Right);
    user.click("OK");
    user.waitFor([&] { return shop->stored(job)->promisedAt.has_value(); });
    EXPECT_EQ(shop->stored(job)->promisedAt, Time::local(2026, 3, 6, 17));
    EXPECT_TRUE(shop->stored(job)->notes.back().text.startsWith("Promised for "));
}
