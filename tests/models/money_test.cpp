#include "models/format.h"
#include "models/job.h"
#include "models/sale.h"
#include "util/money.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(Money, RoundsInThreeWaysOnPurpose) {
    // What is stored, what is shown, and what moves stock.
    const struct {
        double amount, cents;
        const char* shown;
        double units;
    } cases[]{{2.675, 2.67, "2,68", 3},    {0.125, 0.13, "0,13", 0},
              {-0.125, -0.13, "-0,13", 0}, {1.005, 1.00, "1,00", 1},
              {2.5, 2.5, "2,50", 3},       {-2.5, -2.5, "-2,50", -3},
              {0.1 + 0.2, 0.3, "0,30", 0}, {1e15 + 0.125, 1e15 + 0.13, nullptr, 1e15}};
    AppSettings shop;
    shop.numberStyle = NumberStyle::dotComma;
    for (const auto& c : cases) {
        EXPECT_EQ(roundToCents(c.amount), c.cents) << c.amount;
        if (c.shown) EXPECT_EQ(Fmt::with(shop, [&] { return fmtNumber(c.amount); }), c.shown) << c.amount;
        EXPECT_EQ(std::round(c.amount), c.units) << c.amount;
    }
}

TEST(Money, CashIsRoundedToTheSmallestCoin) {
    const struct {
        double amount, step, rounded;
    } cases[]{{99.75, 0.5, 100}, {99.74, 0.5, 99.5}, {-0.25, 0.5, -0.5}, {12.345, 0.05, 12.35},
              {0.3, 0.1, 0.3},   {12.34, 0, 12.34},  {12.34, -1, 12.34}};
    for (const auto& c : cases) EXPECT_EQ(roundCash(c.amount, c.step), c.rounded) << c.amount;
}

TEST(Money, RoundingHasOppositeSignsOnPaymentsAndSales) {
    // 99.75 is due and 100 is handed over: the payment settles less than was given, the sale took more.
    EXPECT_EQ((Payment{.amount = 100, .rounding = -0.25}.settles()), 99.75);
    EXPECT_EQ((Sale{.lines = {{.qty = 1, .unitPrice = 99.75}}, .rounding = 0.25}.amountPaid()), 100);
}

TEST(Money, TaxIsInsideOrOnTop) {
    EXPECT_EQ(Totals::of(true, 125, 25).net, 100);
    EXPECT_EQ(Totals::of(false, 100, 25).gross, 125);
    EXPECT_EQ(Totals::of(true, 10, 7).net, 9.345794392523365);
    EXPECT_EQ(Totals::of(true, 50, -100).net, 50);
}

TEST(Money, AJobKnowsWhatIsOwed) {
    const AppSettings settings;
    Job job{.taxRate = 25, .pricesIncludeTax = true, .lineItems = {{.qty = 2, .unitPrice = 50}}};
    EXPECT_EQ(job.payState(settings), PayState::none);
    job.invoiceNumber = "1";
    EXPECT_EQ(job.payState(settings), PayState::unpaid);
    job.payments = {{.amount = 50}};
    EXPECT_EQ(job.payState(settings), PayState::partial);

    CreditNote note{.originalNumber = "1", .lines = {{.qty = 1, .unitPrice = 20}}};
    job.creditNotes = {note};
    EXPECT_EQ(job.balance(settings), 30);
    job.payments = {{.amount = 100}};
    EXPECT_EQ(job.balance(settings), -20);
    job.creditNotes[0].refundAmount = 20;
    EXPECT_EQ(job.balance(settings), 0);
    EXPECT_EQ(job.payState(settings), PayState::paid);
    job.creditNotes[0].originalNumber = "an earlier invoice";
    EXPECT_EQ(job.balance(settings), 20);
}
