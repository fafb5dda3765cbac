#include "models/format.h"

#include "util/money.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

using enum NumberStyle;

AppSettings styled(NumberStyle style) {
    AppSettings shop;
    shop.numberStyle = style;
    return shop;
}

TEST(Format, CentsAndDisplayRoundDifferently) {
    const struct {
        double amount, cents;
        const char* shown;
    } cases[]{{2.675, 2.67, "2,68"},    {0.125, 0.13, "0,13"},
              {-0.125, -0.13, "-0,13"}, {0.005, 0.01, "0,01"},
              {-0.001, -0.0, "-0,00"},  {-0.0, 0.0, "0,00"},
              {8.1, 8.1, "8,10"},       {1234567.891, 1234567.89, "1.234.567,89"}};
    for (const auto& [amount, cents, shown] : cases) {
        EXPECT_EQ(roundToCents(amount), cents) << amount;
        EXPECT_EQ(fmtNumber(amount), shown);
    }
}

TEST(Format, NumbersInEveryStyle) {
    const struct {
        NumberStyle style;
        const char *number, *whole, *rate;
        double typedComma, typedStop;
    } cases[]{{commaDot, "1,234.50", "1,234,568", "8.1", 1234, 1.234},
              {dotComma, "1.234,50", "1.234.568", "8,1", 1.234, 1234},
              {spaceComma, "1\u00a0234,50", "1\u00a0234\u00a0568", "8,1", 1.234, 1234},
              {apostropheDot, "1'234.50", "1'234'568", "8.1", 1234, 1.234}};
    for (const auto& c : cases)
        Fmt::with(styled(c.style), [&] {
            EXPECT_EQ(fmtNumber(1234.5), c.number);
            EXPECT_EQ(fmtNumber(1234567.891, 0), c.whole);
            EXPECT_EQ(fmtNum(8.1), c.rate);
            EXPECT_EQ(fmtNum(1234567), "1234567");
            EXPECT_EQ(parseNum("1,234"), c.typedComma);
            EXPECT_EQ(parseNum("1.234"), c.typedStop);
        });
    EXPECT_EQ(fmtNum(0.125), "0,13");
    EXPECT_EQ(fmtNum(-3), "-3");
    EXPECT_EQ(fmtTax(25.5), "VAT 25,5%");
    EXPECT_EQ(fmtNumber(-2.5, 0), "-3");
    EXPECT_FALSE(fmtMoney(std::nan("")).isEmpty() || fmtNumber(1e300).isEmpty() || fmtNum(1e308).isEmpty());
}

TEST(Format, TypedNumbersInAnyNotation) {
    const struct {
        const char* typed;
        double number;
    } cases[]{{"1.234,56", 1234.56},
              {"1,234.56", 1234.56},
              {"1.234.567", 1234567},
              {"12,5", 12.5},
              {"12.5", 12.5},
              {" 1 234,5 ", 1234.5},
              {"1'234.50", 1234.5},
              {"1’234.50", 1234.5},
              {"1\u00a0234,5", 1234.5},
              {"-12,5", -12.5},
              {",5", 0.5},
              {"0.912", 0.912},
              {"0,912", 0.912},
              {"-.125", -0.125},
              {"1e3", 1000},
              {"12 kr", 0},
              {"abc", 0},
              {"", 0},
              {"inf", 0},
              {"nan", 0},
              {"1e999", 0},
              {"1,2,3.4.5", 0}};
    for (const auto& [typed, number] : cases) EXPECT_EQ(parseNum(typed), number) << typed;
}

TEST(Format, MoneyCarriesItsSymbol) {
    const struct {
        const char* symbol;
        bool before;
        int decimals;
        double amount;
        const char* shown;
    } cases[]{{"kr.", false, 2, -5, "-5.00 kr."},
              {"kr.", false, 2, -0.004, "-0.00 kr."},
              {"Ft", false, 0, 1234.5, "1,235 Ft"},
              {"€", true, 2, -5, "-€5.00"},
              {"CHF", true, 2, 1234.5, "CHF 1,234.50"},
              {"R$", true, 2, 1, "R$1.00"},
              {"Kč", true, 2, 1, "Kč1.00"},
              {"", true, 2, 1, "EUR 1.00"}};
    for (const auto& c : cases) {
        AppSettings shop = styled(commaDot);
        shop.currencySymbol = c.symbol, shop.symbolBefore = c.before, shop.currencyDecimals = c.decimals;
        EXPECT_EQ(Fmt::with(shop, [&] { return fmtMoney(c.amount); }), c.shown);
    }
}

TEST(Format, DatesAndTimes) {
    const Time evening = Time::local(2026, 3, 5, 17, 30), night = Time::local(2026, 3, 5, 0, 5);
    const char* const dates[]{"05.03.2026", "05/03/2026", "05-03-2026", "03/05/2026", "2026-03-05"};
    const char* const days[]{"05.03", "05/03", "05-03", "03/05", "03-05"};
    for (const DateStyle style : allOf<DateStyle>()) {
        AppSettings shop;
        shop.dateStyle = style;
        Fmt::with(shop, [&] {
            EXPECT_EQ(fmtDate(evening), dates[size_t(style)]);
            EXPECT_EQ(shortDay(evening), days[size_t(style)]);
        });
    }
    EXPECT_EQ(fmtDateTime(evening), "05.03.2026 17:30");
    AppSettings twelve;
    twelve.clock24 = false;
    Fmt::with(twelve, [&] {
        EXPECT_EQ(fmtTime(evening), "5:30 PM");
        EXPECT_EQ(fmtTime(night), "12:05 AM");
        EXPECT_EQ(fmtTime(night + 12h), "12:05 PM");
    });
}

TEST(Format, HowLongAgo) {
    const Time now = Time::local(2026, 3, 1, 10, 0), afterMidnight = Time::local(2026, 3, 1, 0, 30);
    EXPECT_EQ(relativeTime(now + 5min, now), "just now");
    EXPECT_EQ(relativeTime(now - 59s, now), "just now");
    EXPECT_EQ(relativeTime(now - 59min, now), "59 min ago");
    EXPECT_EQ(relativeTime(now - 61min, now), "1 h ago");
    EXPECT_EQ(relativeTime(afterMidnight - 90min, afterMidnight), "yesterday");
    EXPECT_EQ(relativeTime(Time::local(2026, 2, 27, 23, 59), now), "27.02.2026");
    // The clock went from 2 to 3 that morning: eight hours since midnight, not nine; yesterday has its 24.
    const Time summer = Time::local(2026, 3, 29, 9, 0);
    EXPECT_EQ(relativeTime(Time::local(2026, 3, 29), summer), "8 h ago");
    EXPECT_EQ(relativeTime(Time::local(2026, 3, 28), summer), "yesterday");
    EXPECT_EQ(relativeTime(Time::local(2026, 3, 29), Time::local(2026, 3, 30, 1)), "yesterday");
    EXPECT_EQ(fmtHours(summer - summer.startOfDay()), "8:00");
}

TEST(Format, SizesAndHours) {
    const std::pair<double, const char*> sizes[]{{-1, "unknown"},      {0, "0 B"},         {1023, "1023 B"},
                                                 {1024, "1.0 KB"},     {1536, "1.5 KB"},   {102400, "100 KB"},
                                                 {102349, "100.0 KB"}, {0x1p61, "2048 PB"}};
    for (const auto& [count, shown] : sizes) EXPECT_EQ(fmtBytes(count), shown);
    EXPECT_EQ(fmtHours(8h + 5min + 59s), "8:05");
    EXPECT_EQ(fmtHours(27h), "27:00");
}

} // namespace
