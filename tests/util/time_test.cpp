/*
 * Checks how Time reads and writes text, and how it counts when the clocks change. Each readable
 * text goes through both parse overloads, and iso() gives local time with three decimals, or six
 * for the cases that have microseconds. The expected values need a zone on Central European time.
 */
#include "util/time.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(TimeTest, readsTheUsualFormsAndWritesOne) {
    // An offset is turned into local time: 00:30 at +05:30 is 19:00 UTC the day before, so 20:00
    // in winter.
    const struct {
        const char *read, *written;
    } cases[] = {
        {"2024-05-01", "2024-05-01T00:00:00.000"},
        {"2024-05-01T13:45", "2024-05-01T13:45:00.000"},
        {"2024-05-01 13:45:01", "2024-05-01T13:45:01.000"},
        {"2024-05-01T13:45:01.123", "2024-05-01T13:45:01.123"},
        {"2024-05-01T13:45:01.123456", "2024-05-01T13:45:01.123456"},
        {"2024-05-01T13:45:01Z", "2024-05-01T15:45:01.000"},
        {"2024-01-01T00:30:00+05:30", "2023-12-31T20:00:00.000"},
        {"1969-12-31T23:59:59.999999", "1969-12-31T23:59:59.999999"},
    };
    for (const auto& c : cases) {
        const auto time = Time::parse(QString(c.read));
        ASSERT_TRUE(time) << c.read;
        EXPECT_EQ(time->iso(), c.written);
        EXPECT_EQ(Time::parse(std::string_view(c.read)), time);
    }
    for (const char* bad : {"", "2024", "tomorrow", "2024-05-01T", "2024-05-01T13:45:01.", "2024-05-01x"})
        EXPECT_FALSE(Time::parse(QString(bad))) << bad;
}

TEST(TimeTest, aDayIsNotAlwaysTwentyFourHours) {
    const Time eve = Time::local(2026, 3, 28, 12); // the clocks go forward in the night
    EXPECT_EQ((eve + 24h).iso(), "2026-03-29T13:00:00.000");
    EXPECT_EQ(eve.plusDays(1).iso(), "2026-03-29T12:00:00.000");
    EXPECT_EQ(eve.plusDays(1) - eve, 23h);
    EXPECT_EQ(Time::local(2026, 10, 26) - Time::local(2026, 10, 25), 25h);
    EXPECT_EQ(Time::local(2026, 3, 29, 2, 30).iso(), "2026-03-29T03:30:00.000"); // skipped that night
    // A month on would be 31 February, which runs past its 28 days to 3 March.
    EXPECT_EQ(Time::local(2026, 1, 31).plusMonths(1).iso(), "2026-03-03T00:00:00.000");
    EXPECT_EQ(eve.startOfDay().iso(), "2026-03-28T00:00:00.000");
}
