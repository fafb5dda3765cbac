#include "support/shop.h"

#include <gmock/gmock.h>

namespace {

using std::chrono::hours;
using std::chrono::minutes;

// With replaced records, each step is done with what a screen still holds from before.
class PlanningLife : public testing::TestWithParam<bool> {
protected:
    void news() {
        if (GetParam()) shop.replaceRecords();
    }
    void expectRefused(const char* reason, const std::function<void()>& act) {
        const size_t records = s.jobs.size() + s.customers.size() + s.devices.size() + s.activity.size();
        try {
            act();
            ADD_FAILURE() << "not refused: " << reason;
        } catch (const Refusal& refusal) {
            EXPECT_STREQ(refusal.what(), reason);
        }
        EXPECT_EQ(s.jobs.size() + s.customers.size() + s.devices.size() + s.activity.size(), records);
    }

    TestShop shop;
    AppStore& s = *shop;
};
INSTANTIATE_TEST_SUITE_P(, PlanningLife, testing::Values(false, true),
                         [](const auto& run) { return run.param ? "OverReplacedRecords" : "Alone"; });

TEST_P(PlanningLife, AppointmentBecomesAJob) {
    const auto customer = shop.addCustomer("Maja Holm");
    const auto booked = s.addAppointment(shop.now, customer->id, {}, 30, " Cracked screen ");
    const auto earlier = s.addAppointment(shop.now - hours(1), customer->id, {}, 120, "");
    EXPECT_THAT(s.upcomingAppointments(shop.now + minutes(29)), testing::ElementsAre(earlier, booked));
    EXPECT_THAT(s.upcomingAppointments(shop.now + minutes(30)), testing::ElementsAre(earlier));

    news();
    s.cancelAppointment(earlier);
    EXPECT_EQ(s.upcomingAppointments(shop.now).size(), 1u);
    expectRefused("Add the device first", [&] { s.startJobFromAppointment(booked); });
    shop.change(booked).deviceId = shop.addDevice(customer, DeviceType::phone)->id;
    news();
    const auto job = s.startJobFromAppointment(booked);
    EXPECT_EQ(job->problem, "Cracked screen");
    EXPECT_EQ(s.appointments[0]->jobId, job->id);
    news();
    expectRefused("This appointment already has a job", [&] { s.startJobFromAppointment(booked); });
}

TEST_P(PlanningLife, SelfCheckInBecomesAJob) {
    const auto known = shop.addCustomer("Maja Holm");
    shop.change(known).phone = "1234 5678";
    shop.change(known).email = "maja@example.com";
    const auto typed = [&](const QString& name, const QString& phone) {
        const Ref<SelfCheckIn> checkIn = s.addSelfCheckIn(
            {.name = name, .phone = phone, .email = "maja@example.com", .model = "X1", .problem = "Wet"});
        return s.addSelfCheckIn(*checkIn); // sent twice
    };
    const auto again = typed("M. Holm", "+45 12 34 56 78"), fresh = typed("Ida", ""),
               gone = typed("Joke", "1");
    EXPECT_EQ(s.waitingSelfCheckIns().size(), 3u);

    news();
    const auto job = s.confirmSelfCheckIn(again);
    EXPECT_EQ(job->customerId, known->id);
    EXPECT_EQ(job->problem, "Wet");
    EXPECT_EQ(s.device(job->deviceId)->model, "X1");
    EXPECT_EQ(s.customer(known->id)->name, "Maja Holm");
    news();
    EXPECT_EQ(s.customer(s.confirmSelfCheckIn(fresh)->customerId)->name, "Ida");
    s.dismissSelfCheckIn(gone);
    EXPECT_TRUE(s.waitingSelfCheckIns().empty());
    news();
    for (const auto& handled : {again, fresh, gone})
        expectRefused("Already handled", [&] { s.confirmSelfCheckIn(handled); });
}

TEST_P(PlanningLife, HoursAcrossMidnight) {
    const Time midnight = shop.now.startOfDay().plusDays(1);
    shop.now = midnight - hours(3);
    const auto shift = s.clockIn("Anna");
    EXPECT_EQ(s.clockIn("Anna"), shift);
    EXPECT_EQ(s.activity.size(), 1u);
    shop.now = midnight + hours(2);
    s.clockIn("Bo");
    shop.now = midnight + hours(3);
    const auto hoursOf = [&](const QString& person, Time from) {
        return s.hoursByPerson(from, from.plusDays(1)).value(person);
    };
    EXPECT_EQ(hoursOf("Anna", midnight), hours(3)); // still running
    news();
    EXPECT_EQ(s.clockOut("Anna")->id, shift->id);
    EXPECT_EQ(s.activity.back()->text, "Anna clocked out (6:00)");
    EXPECT_FALSE(s.clockOut("Anna"));
    EXPECT_EQ(hoursOf("Anna", midnight.plusDays(-1)), hours(3));
    EXPECT_EQ(hoursOf("Anna", midnight), hours(3));
    EXPECT_EQ(hoursOf("Bo", midnight), hours(1));

    news();
    s.saveTimeEntry(shift, midnight + hours(1), "Left early", midnight - hours(3));
    EXPECT_EQ(s.timeEntries.size(), 2u);
    EXPECT_EQ(hoursOf("Anna", midnight), hours(1));
    EXPECT_TRUE(s.timeEntries[0]->edited);
    news();
    s.deleteTimeEntry(shift);
    const size_t logged = s.activity.size();
    s.deleteTimeEntry(shift);
    EXPECT_EQ(s.activity.size(), logged);
    EXPECT_EQ(s.timeEntries.size(), 1u);
}

TEST_P(PlanningLife, NotesAreTickedAndRemoved) {
    const auto note = s.addTodayNote(" Call Ida ", shop.now);
    EXPECT_EQ(note->text, "Call Ida");
    EXPECT_EQ(note->by, "Anna");
    for (const bool done : {true, false, true}) {
        const Ref<TodayNote> seen = s.stored(note);
        news();
        s.toggleTodayNote(seen);
        EXPECT_EQ(s.todayNotes[0]->done, done);
    }
    news();
    s.removeTodayNote(note);
    EXPECT_TRUE(s.todayNotes.empty());
}

TEST_P(PlanningLife, ManualsForADevice) {
    s.addManualLink("https://example.com/all", "", "", "A generic one");
    s.addManualLink("https://example.com/brand", "Apple", "", "For the brand");
    s.addManualLink("https://example.com/other", "Dell", "", "Another brand's");
    const auto file = finished(s.addManualFile("%PDF", "pdf", " Apple ", "iPhone 13", "Z for the model"));
    s.addManualLink(" https://example.com/model ", "Apple", "iPhone 13", "B for the model");
    QStringList titles;
    for (const auto& manual : s.manualsFor({.brand = "Apple", .model = "iPhone 13"})) titles << manual->title;
    EXPECT_EQ(titles.join(", "), "B for the model, Z for the model, For the brand, A generic one");

    const QString path = s.mediaFile(*file->file);
    EXPECT_TRUE(QFile::exists(path));
    news();
    s.deleteManual(file);
    finished(shop->flush());
    EXPECT_FALSE(QFile::exists(path));
    EXPECT_EQ(s.manuals.size(), 4u);
}

TEST(DisplayToken, IsMadeOnce) {
    TestShop shop;
    shop->settings.displayToken = "fifteen-letters";
    const QString token = shop->ensureDisplayToken();
    EXPECT_THAT(token.toStdString(), testing::MatchesRegex("[a-hj-np-z2-9]+"));
    EXPECT_EQ(token.size(), 20);
    EXPECT_EQ(shop->ensureDisplayToken(), token);
}

} // namespace
