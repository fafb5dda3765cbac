/*
 * Runs a shop through invoices, payments, sales, credit notes and purchases, then checks the
 * report figures of the months they fall in. A table of cases plays events in March 2026 and,
 * where needed, April, and compares both months. A random run checks instead that the months add
 * up to the year and that breakdowns and daily takings agree with it. The shop's `now` is the
 * clock, so a test moves it between two actions to place them in different periods. The remaining
 * tests cover ranking, medians and period bounds.
 */
#include "data/breakdowns.h"
#include "data/business_report.h"
#include "data/takings.h"
#include "support/shop.h"

#include <gtest/gtest.h>
#include <random>

namespace {

// Half a cent: sums of doubles may differ in their last digits, but a figure that is a whole cent
// off fails.
constexpr double cent = 0.005;

LineItem labour(double price) {
    return {.description = "Labour", .qty = 1, .unitPrice = price, .isPart = false};
}

// A shop at work, in prices with 25 % tax: 125 is 100 and 25.
struct Working : TestShop {
    // Declared before the phone, whose initializer needs the owner: members are initialized in the
    // order of their declaration.
    Ref<Customer> owner = addCustomer("Ida Holm");
    Ref<Device> phone = addDevice(owner, DeviceType::phone);

    void nextMonth() { now = now.plusMonths(1); }
    // The price includes tax. The invoice is issued at the current `now`, so call nextMonth()
    // before this to bill in April.
    Ref<Job> billed(double price) {
        const Ref<Job> job = (*this)->createJob(owner->id, phone->id, "Broken");
        (*this)->addLine(job, labour(price));
        (*this)->issueInvoice(job);
        return job;
    }
    void pay(const Ref<Job>& job, const char* method, double amount) {
        (*this)->addPayment(job, {.amount = amount, .method = method});
    }
    // Settled as a refund, so a credit on a paid invoice also lowers the money received, as the
    // -25 in the cases shows.
    void credit(const Ref<Job>& job, double amount) {
        (*this)->creditJob(job, {.amount = amount, .reason = "Late", .settlement = Settlement::refund});
    }
    Ref<Sale> sell(double price, const char* method = "Card") {
        return (*this)->createSale({{.description = "Cable", .qty = 1, .unitPrice = price}}, method);
    }
    // Writes the time straight into the record, so the sale is voided in whatever month the clock
    // stands at.
    void voidNow(const Ref<Sale>& sale) { change(sale).voidedAt = now; }
    // Buys the phone in from its owner and sells it on at the same moment, so cost and sale fall
    // in the same month.
    Ref<Sale> sellUsed(double bought, double sold) {
        return (*this)->sellUsedDevice((*this)->buyInDevice(phone, "Passport", "Card", owner, 0, bought),
                                       "Card", sold);
    }
};

// The expected figures. Some cases fill them by position, so the order of the fields matters; a
// field that a case doesn't name is expected to be 0.
struct Month {
    double net = 0, tax = 0, received = 0, result = 0, toPay = 0;
};
// `live` starts in March, and whatever follows nextMonth() happens in April. Without an `april`
// the second month must show zeros, which is checked too.
struct Case {
    const char* what;
    std::function<void(Working&)> live;
    Month march, april = {};
};

const Case cases[] = {
    {"An invoice counts when it is issued, its money when it comes",
     [](Working& s) {
         const Ref<Job> job = s.billed(125);
         s.nextMonth();
         s.pay(job, "Card", 125);
     },
     {.net = 100, .tax = 25, .result = 100, .toPay = 25},
     {.received = 125}},
    {"A credit note counts in its own month",
     [](Working& s) {
         const Ref<Job> job = s.billed(125);
         s.pay(job, "Card", 125);
         s.nextMonth();
         // 25 of the 125 go back: 20 net and 5 tax, all in April, while March keeps its full 100
         // and 25.
         s.credit(job, 25);
     },
     {100, 25, 125, 100, 25},
     {-20, -5, -25, -20, -5}},
    {"An invoice credited in full stays in its month, and the job can be billed anew",
     [](Working& s) {
         const Ref<Job> job = s.billed(125);
         s.nextMonth();
         s.credit(job, 125);
         // The credit takes 100 net and 25 tax out of April and the new invoice puts them back, so
         // April comes to zero. Nothing was paid, so nothing is refunded either.
         s->issueInvoice(job);
     },
     {.net = 100, .tax = 25, .result = 100, .toPay = 25},
     {}},
    {"A job that is collected without an invoice counts then",
     [](Working& s) {
         const Ref<Job> job = s->createJob(s.owner->id, s.phone->id, "Broken");
         s->addLine(job, labour(125));
         s.nextMonth();
         // The job got its line in March, but without an invoice it is this status that makes it
         // count, so its figures belong to April.
         s->setStatus(job, JobStatus::collected);
     },
     {},
     {.net = 100, .tax = 25, .result = 100, .toPay = 25}},
    {"A sale voided the same month never was", [](Working& s) { s.voidNow(s.sell(50)); }, {}},
    {"A sale voided later is taken back then",
     [](Working& s) {
         const Ref<Sale> sale = s.sell(125);
         s.nextMonth();
         // March keeps the sale as it was, and April gets the same amounts with a minus. A void
         // within the month, as in the case before, leaves no trace in either.
         s.voidNow(sale);
     },
     {100, 25, 125, 100, 25},
     {-100, -25, -125, -100, -25}},
    {"Cash rounding is money, but no sale",
     [](Working& s) { s.sell(124.8, "Cash"); },
     {99.84, 24.96, 125, 99.84, 24.96}},
    {"A gift card is money when it is sold, and pays without any",
     [](Working& s) {
         const Ref<GiftCard> card = s->sellGiftCard("Card", 125);
         s.nextMonth();
         // The 125 came in with the card in March. In April the invoice brings net and tax, but
         // paying it with the card adds nothing to the money received.
         s->payWithGiftCard(s.billed(125), card->code);
     },
     {.received = 125},
     {.net = 100, .tax = 25, .result = 100, .toPay = 25}},
    {"An invoice keeps its tax when the rate changes",
     [](Working& s) {
         s.billed(125);
         // Changed after the first invoice: that one stays at 100 and 25, while the 100 billed in
         // April is all net.
         s->settings.taxRate = 0;
         s.nextMonth();
         s.billed(100);
     },
     {.net = 100, .tax = 25, .result = 100, .toPay = 25},
     {.net = 100, .result = 100}},
    {"A purchase abroad counts in the shop's money",
     [](Working& s) {
         // 2 x 10 EUR at a rate of 7.5 is 150 before tax, which lowers the result. The 25 % on
         // top, 37.50, is taken off the tax to pay.
         s->savePurchase({.lines = {{.description = "Screens", .qty = 2, .unitPrice = 10}},
                          .currency = "EUR",
                          .rate = 7.5,
                          .taxRate = 25,
                          .amountsIncludeTax = false});
     },
     {.result = -150, .toPay = -37.5}},
    {"A second-hand device brings its margin, taxed apart",
     [](Working& s) { s.sellUsed(100, 225); },
     {.received = 225, .result = 100, .toPay = 25}},
    {"A second-hand device that comes back takes its margin with it",
     [](Working& s) {
         const Ref<Sale> sale = s.sellUsed(100, 225);
         s.nextMonth();
         s->creditSale(sale, {.lines = {{0, 1}}, .reason = "Faulty", .settlement = Settlement::refund});
     },
     {.received = 225, .result = 100, .toPay = 25},
     {.received = -225, .result = -200, .toPay = -25}},
    {"A margin keeps its tax when the rate changes, also in files that don't say it",
     [](Working& s) {
         // Removing the rate and reopening stands for a file that lacks it. March must still show
         // 25 tax on the margin of 125, although the shop's rate is 0 afterwards. The April sale
         // is untaxed, so its whole margin of 125 is result.
         s.change(s.sellUsed(100, 225)).marginTaxRate.reset();
         s.reopen();
         s->settings.taxRate = 0;
         s.nextMonth();
         s.sellUsed(100, 225);
     },
     {.received = 225, .result = 100, .toPay = 25},
     {.received = 225, .result = 125}},
};

TEST(BusinessReport, EachThingCountsInItsMonth) {
    for (const Case& one : cases) {
        // A new shop for each case, so no records or changed settings carry over to the next.
        Working shop;
        one.live(shop);
        for (const auto& [month, expected] : {std::pair(3, one.march), std::pair(4, one.april)}) {
            SCOPED_TRACE(QString("%1, month %2").arg(one.what).arg(month).toStdString());
            // From the first of the month up to the first of the next, which is where the next
            // report begins.
            const auto report =
                BusinessReport::build(*shop, Time::local(2026, month), Time::local(2026, month + 1));
            EXPECT_NEAR(report.net(), expected.net, cent);
            EXPECT_NEAR(report.tax(), expected.tax, cent);
            EXPECT_NEAR(report.received(), expected.received, cent);
            EXPECT_NEAR(report.result(), expected.result, cent);
            EXPECT_NEAR(report.taxToPay(), expected.toPay, cent);
        }
    }
}

TEST(BusinessReport, AUsedDeviceCostsWhatWasPaidForIt) {
    Working shop;
    const Ref<Sale> sale = shop.sellUsed(100, 225);
    shop.nextMonth();
    shop->creditSale(sale, {.lines = {{0, 1}}, .reason = "Faulty", .settlement = Settlement::refund});
    // The last month is the one given and the list runs forward, so months[0] is March and
    // months[1] April.
    const auto months = BusinessReport::monthly(*shop, Time::local(2026, 4), 2);
    EXPECT_NEAR(months[0].partsMargin(), 100, cent);
    // The parts margin is 225 - 25 tax - 100 cost = 100, and the return reverses exactly that. The
    // result in the same month falls by 200, so the two figures must not be mixed up.
    EXPECT_NEAR(months[1].partsMargin(), -100, cent);
}

// Months of work by chance. What the shop refuses is part of it.
void liveAYear(Working& s, quint32 seed) {
    std::mt19937 chance(seed);
    // `below` must be above 0, since a remainder by zero is undefined. For the same reason any()
    // needs a list that isn't empty.
    const auto upTo = [&](int below) { return int(chance() % quint32(below)); };
    const auto any = [&](const auto& list) { return list[size_t(upTo(int(list.size())))]; };
    // Spellings that differ in case and spaces are on purpose: the figures must still agree.
    // Counter sales draw from the first two.
    const char* const methods[] = {"Card", "card", " Cash", "Gift card", "Customer credit", "Bank transfer"};
    const auto price = [&] { return 1 + upTo(100'000) / 100.0; };
    // Starts a month before 2026 and runs a month past it, so that invoices, payments and voids
    // also straddle both ends of the year under test.
    s.now = Time::local(2025, 12, 1, 10);
    const std::function<void()> actions[] = {
        [&] { s.billed(price()); },
        [&] { s.sell(price(), methods[upTo(2)]); },
        [&] { s.sellUsed(price(), price()); },
        [&] { s->sellGiftCard("Cash", price()); },
        [&] { s.pay(any(s->jobs), methods[upTo(6)], price()); },
        [&] { s.credit(any(s->jobs), price()); },
        [&] { s.credit(any(s->jobs), s->creditableAmount(any(s->jobs))); },
        [&] { s->setStatus(any(s->jobs), JobStatus(upTo(8))); },
        [&] { s->issueInvoice(any(s->jobs)); },
        [&] { s->addLine(any(s->jobs), {.description = "Screen", .qty = 2, .unitPrice = price()}); },
        [&] { s.voidNow(any(s->sales)); },
        [&] {
            s->creditSale(any(s->sales),
                          {.amount = price(), .reason = "x", .settlement = Settlement::refund});
        },
        [&] {
            // The chosen values include the odd ones: no supplier, a rate of 0 and no tax.
            s->savePurchase({.supplier = upTo(2) ? "Nord" : "",
                             .category = ExpenseCategory(upTo(9)),
                             .lines = {labour(price())},
                             .rate = double(upTo(3)),
                             .taxRate = upTo(2) * 25.0});
        },
        [&] { s->settings.taxRate = upTo(3) * 10; },
    };
    // Gives the lists of jobs and sales a first entry, without which any() would have nothing to
    // choose from.
    s.billed(100), s.sell(100);
    while (s.now < Time::local(2027, 2)) {
        try {
            // The number of actions is taken from the array, so a new one is drawn without further
            // changes.
            actions[upTo(int(std::size(actions)))]();
        } catch (const Refusal&) {
        }
        // Moves on by 0 to 59 hours, also after a refusal, so the loop ends even if many actions
        // are refused. Several actions can share one moment.
        s.now = s.now + std::chrono::hours(upTo(60));
    }
}

TEST(BusinessReport, MonthsAddUpToTheYearAndEveryBreakdownToItsWhole) {
    for (const quint32 seed : {1u, 2u, 3u}) {
        SCOPED_TRACE(seed);
        Working shop;
        liveAYear(shop, seed);
        const Time from = Time::local(2026), to = Time::local(2027);
        const auto year = BusinessReport::build(*shop, from, to);
        // A day in the middle of December will do: the twelve months are whole ones and begin with
        // January, as the checks below confirm.
        const auto months = BusinessReport::monthly(*shop, Time::local(2026, 12, 15), 12);
        ASSERT_EQ(months.size(), 12);
        EXPECT_EQ(months.first().from, from);

        // std::invoke lets the same helper take a member function, a data member such as
        // purchaseCount, or a lambda.
        const auto sum = [&](auto figure) {
            double sum = 0;
            for (const BusinessReport& month : months) sum += std::invoke(figure, month);
            return sum;
        };
        const auto whole = [&](auto figure) { EXPECT_NEAR(sum(figure), std::invoke(figure, year), cent); };
        whole(&BusinessReport::net), whole(&BusinessReport::tax), whole(&BusinessReport::gross);
        whole(&BusinessReport::received), whole(&BusinessReport::result), whole(&BusinessReport::taxToPay);
        whole(&BusinessReport::partsNet), whole(&BusinessReport::partsCost),
            whole(&BusinessReport::labourNet);
        whole(&BusinessReport::repairsGross), whole(&BusinessReport::counterGross);
        whole(&BusinessReport::jobsCollected), whole(&BusinessReport::purchaseCount);
        whole(&BusinessReport::marginCount);
        // Just the difference has to add up, not the two counts by themselves.
        whole([](const BusinessReport& report) { return report.receiptCount - report.voidCount; });

        const double margin = year.marginNet + year.marginTax;
        // Makes sure that the year has margins at all. With a margin of 0 the next two checks
        // would no longer show that it is kept apart.
        EXPECT_GT(std::abs(margin), 1);
        // Margins of second-hand devices are left out of gross() and net(), but are part of the
        // repair, counter, parts and labour figures, so they are added before comparing.
        EXPECT_NEAR(year.gross() + margin, year.repairsGross + year.counterGross, cent);
        EXPECT_NEAR(year.net() + year.marginNet, year.partsNet + year.labourNet, cent);

        double days = 0, repairs = 0;
        for (Time day = from; day < to; day = day.plusDays(1)) days += takings(*shop, day).total();
        EXPECT_NEAR(days, year.received(), cent);
        for (const RankedRow& row : year.repairsByTitle) repairs += row.net;
        for (const BreakdownBy by : allOf<BreakdownBy>()) {
            double total = 0;
            for (const BreakdownRow& row : breakdown(*shop, from, to, by)) total += row.total;
            // The order of the enumerators decides the whole: those before paymentMethod split the
            // repairs, those after it the purchases. A new one must stand on the right side.
            EXPECT_NEAR(total,
                        by < BreakdownBy::paymentMethod    ? repairs
                        : by == BreakdownBy::paymentMethod ? year.received()
                                                           : year.purchasesNet(),
                        cent)
                << nameOf(by);
        }
    }
}

// The same payments in every figure, and what each leaves out on purpose.
TEST(BusinessReport, StandsBesideTheDayTheGoalAndTheBreakdown) {
    Working shop;
    const Time day = shop.now, next = day.plusDays(1);
    // The space and small letter must not make a second method: the breakdown below has a single
    // row, "Card".
    shop.pay(shop.billed(100), "card ", 100);
    shop.sell(10), shop.voidNow(shop.sell(5));
    shop->sellGiftCard("Card", 50);
    const Ref<Job> unrecorded = shop->createJob(shop.owner->id, shop.phone->id, "Broken");
    shop->addLine(unrecorded, labour(30));
    shop->setStatus(unrecorded, JobStatus::collected);
    shop.now = next;
    shop.voidNow(shop->sales[0]);

    const Time from = Time::local(2026, 3), to = Time::local(2026, 4);
    // 100 for the invoice, 10 for the sale and 50 for the gift card. The sale of 5 was voided the
    // same day, and the collected job has no payment. Voiding the 10 then counts on the next day,
    // which leaves 150 for the month.
    EXPECT_EQ(takings(*shop, day).total(), 160);
    EXPECT_EQ(takings(*shop, next).total(), -10);
    EXPECT_EQ(BusinessReport::build(*shop, from, to).received(), 150);
    EXPECT_EQ(revenueSince(*shop, from), 130); // no gift card, but the job that nobody noted a payment for
    const auto methods = breakdown(*shop, from, to, BreakdownBy::paymentMethod);
    ASSERT_EQ(methods.size(), 1);
    EXPECT_EQ(methods[0].label, "Card");
    EXPECT_EQ(methods[0].total, 150);
    EXPECT_EQ(methods[0].count, 3); // the sale voided later was one, the one voided at once wasn't
    EXPECT_EQ(methods[0].value(Measure::average), 50);
}

TEST(BusinessReport, RanksRepairsPartsAndTechnicians) {
    Working shop;
    const auto repair = [&](const char* title, const char* technician, double price) {
        const Ref<Job> job = shop->createJob(shop.owner->id, shop.phone->id, "Broken", technician);
        shop.change(job).repairTitle = title;
        shop->addLine(job, labour(price));
        shop->addLine(job, {.description = " Screen", .qty = 1, .unitPrice = 125, .unitCost = 40});
        return job;
    };
    // Title and technician vary in case and spaces: both jobs must end up under one repair, named
    // as the first was written, and the blank technician becomes "Unassigned".
    const Ref<Job> first = repair("New screen", "Bo", 125), second = repair(" new SCREEN", " ", 250);
    shop.now = shop.now + std::chrono::hours(36);
    for (const auto& job : {first, second}) shop->setStatus(job, JobStatus::collected);

    const auto report = BusinessReport::build(*shop, Time::local(2026, 3), Time::local(2026, 4));
    ASSERT_EQ(report.topRepairs().size(), 1);
    EXPECT_EQ(report.topRepairs()[0].name, "New screen");
    EXPECT_EQ(report.topRepairs()[0].qty, 2);
    ASSERT_EQ(report.topItems().size(), 1); // labour without a price-list entry isn't ranked
    // Two screens at 125 with tax are 200 net. Less 2 x 40 in cost, that leaves the margin of 120.
    EXPECT_EQ(report.topItems()[0].net, 200);
    EXPECT_EQ(report.partsMargin(), 120);
    ASSERT_EQ(report.technicians().size(), 2);
    EXPECT_EQ(report.technicians()[0].name, "Unassigned");
    // Ranked by net: 250 and 125 with tax are 300 without. Bo has 100 + 100 = 200 and comes
    // second. The 36 hours until collection are the 1.5 days.
    EXPECT_EQ(report.technicians()[0].net, 300);
    EXPECT_EQ(report.avgTurnaroundDays(), 1.5);
}

TEST(BusinessReport, MedianAndTheTenThatBroughtMost) {
    BusinessReport report;
    EXPECT_FALSE(report.avgTurnaroundDays() || report.medianTurnaroundDays());
    report.turnaroundDays = {3, 1, 2};
    EXPECT_EQ(report.medianTurnaroundDays(), 2);
    // Not in order, so the median has to sort them. With an even number it is the mean of the
    // middle two, (2 + 3) / 2.
    report.turnaroundDays = {4, 1, 2, 3};
    EXPECT_EQ(report.medianTurnaroundDays(), 2.5);
    // Net runs from 0 to 110 over twelve items. The list starts with the highest and stops at ten.
    for (int i = 0; i < 12; ++i) report.itemsByKey[QString::number(i)] = {"item", 1, i * 10.0};
    ASSERT_EQ(report.topItems().size(), 10);
    EXPECT_EQ(report.topItems().first().net, 110);
}

TEST(BusinessReport, PeriodsBeginAndEndAtMidnight) {
    const auto check = [](ReportPeriod period, Time now, Time from, Time to) {
        const TimeRange range = rangeOf(period, now);
        EXPECT_EQ(range.from.iso(), from.iso()) << nameOf(period);
        EXPECT_EQ(range.to.iso(), to.iso()) << nameOf(period);
    };
    const Time february = Time::local(2026, 2, 28, 15), january = Time::local(2026, 1, 1);
    check(ReportPeriod::thisMonth, february, Time::local(2026, 2), Time::local(2026, 3));
    // Midnight on 1 January already belongs to January, so the last month is December of the year
    // before.
    check(ReportPeriod::lastMonth, january, Time::local(2025, 12), january);
    check(ReportPeriod::thisQuarter, february, january, Time::local(2026, 4));
    check(ReportPeriod::lastQuarter, february, Time::local(2025, 10), january);
    check(ReportPeriod::lastYear, february, Time::local(2025), january);
    // Without dates of its own, a custom period comes out as the whole year that `now` is in.
    check(ReportPeriod::custom, february, january, Time::local(2027));
}

} // namespace
