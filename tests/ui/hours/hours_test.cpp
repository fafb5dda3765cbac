#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/hours/hours_panel.h"
#include "ui/hours/time_entry_dialog.h"
#include "ui/kit/layout.h"
#include "ui/kit/view.h"

namespace {
Time at(int day, int hour, int minute = 0) { return Time::local(2026, 3, day, hour, minute); }

class March : public View {
public:
    March() { follow(*store); }
    Element build() override { return column({hoursPanel(at(1, 0), at(31, 0))}).padding(28); }
};
} // namespace

class HoursTest : public ScreenTest {
protected:
    HoursTest() { shop->settings.technicians = {"Anna", "Bo"}; }
    void worked(const QString& person, Time from, Time to) {
        shop->saveTimeEntry(std::make_shared<TimeEntry>(TimeEntry{.person = person}), to, {}, from);
    }
};

TEST_F(HoursTest, aPersonsHoursAreThoseWithinThePeriod) {
    User& user = open(view<March>());
    EXPECT_TRUE(user.sees("Nobody clocked in during this period."));
    worked("Zoe", at(30, 22), at(31, 2)); // past the end
    worked("Bo", at(2, 8), at(2, 16, 30));
    worked("Bo", at(31, 8), at(31, 9));
    settle();
    const QStringList texts = user.texts();
    EXPECT_LT(texts.indexOf("8:30"), texts.indexOf("2:00"));
    user.click("2 entries");
    EXPECT_TRUE(user.sees("22:00–02:00 · 4:00 · changed by hand"));
    expectEveryoneCanUse(*window);
    user.screenshot("hours");
}

TEST_F(HoursTest, aShiftIsCorrectedByHand) {
    worked("Zoe", at(2, 8), at(2, 16));
    User& user = open(view<March>());
    user.click("1 entry");
    user.click("Zoe · 02.03.2026");
    user.waitToSee("Change hours");
    expectEveryoneCanUse(*window);
    user.screenshot("hours-change");
    user.click("Anna");
    EXPECT_TRUE(user.find("Zoe")); // has left, but can be chosen again
    user.fill("Note (optional)", " Forgot to clock out ");
    user.click("Save");
    user.waitToSee("08:00–16:00 · 8:00 · changed by hand · Forgot to clock out");
    ASSERT_EQ(shop->timeEntries.size(), 1);
    EXPECT_EQ((*shop->timeEntries.begin())->person, "Anna");

    user.click("Anna · 02.03.2026");
    user.click("Delete");
    user.waitToSee("Nobody clocked in during this period.");
}

TEST_F(HoursTest, whatCannotBeIsNotStored) {
    const Time now = at(2, 8);
    worked("Anna", now, now);
    const QString id = (*shop->timeEntries.begin())->id;
    User& user = open(view<March>());
    startFlow(showTimeEntryDialog(id));
    user.click("Save");
    user.waitToSee("The end must be after the start.");

    shop->settings.technicians.clear();
    shop->settings.defaultTechnician.clear();
    user.press(Qt::Key_Escape);
    user.click("Add hours");
    user.click("Save");
    user.waitToSee("Choose a person.");
    EXPECT_EQ(shop->timeEntries.size(), 1);
}
