#include "data/getting_started.h"
#include "data/release_notes.h"
#include "data/today.h"
#include "data/today_prefs.h"
#include "support/shop.h"

#include <QFile>
#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

class Today : public testing::Test {
protected:
    Today() { shop.now = Time::local(2026, 3, 5, 15, 1); }

    Ref<Job> job(const QString& technician, JobStatus status, std::function<void(Job&)> with = {}) {
        const Ref<Job> made = shop->createJob(owner->id, phone->id, "Broken", technician);
        Job& own = shop.change(made);
        own.number = QString::number(shop->jobs.size());
        own.status = status;
        if (with) with(own);
        return shop->jobs.back();
    }
    static auto promised(Time at) {
        return [=](Job& job) { job.promisedAt = at; };
    }
    static auto readySince(Time at) {
        return [=](Job& job) { job.readyAt = at; };
    }
    TodayModel today(TodayView view = TodayView::owner) { return buildToday(*shop, "Anna", shop.now, view); }

    // "number kind detail" of each.
    QStringList needs(const TodayModel& model) {
        QStringList found;
        for (const Need& need : model.needs)
            found << need.job->number + " " + labelOf(need.kind) + ": " + need.detail;
        return found;
    }
    QStringList headlines(const TodayModel& model) {
        QStringList found;
        for (const Headline& headline : model.headlines)
            found << (headline.label + " " + headline.value + " " + headline.detail).trimmed();
        return found;
    }
    template <class List> static QString numbers(const List& list) {
        QStringList found;
        for (const auto& entry : list) found << entry.job->number;
        return found.join(' ');
    }

    TestShop shop;
    Ref<Customer> owner = shop->upsertCustomer(
        {.kind = CustomerKind::business, .name = "Nord A/S", .contactPerson = " Ida  Holm"});
    Ref<Device> phone = shop->upsertDevice({.customerId = owner->id, .brand = "Kite", .model = "K1"});
    const Time three = Time::local(2026, 3, 5, 15);
};

TEST_F(Today, AnEmptyShopHasNothingToDo) {
    for (const TodayView view : allOf<TodayView>()) {
        const TodayModel model = today(view);
        EXPECT_TRUE(model.needs.isEmpty() && model.checklist.isEmpty() && model.readyTiles.isEmpty());
        EXPECT_FALSE(model.myBench || model.avgDaysToReady || model.backupProblem);
        EXPECT_EQ(model.moneyDays, QList<double>(14, 0));
        for (const Headline& headline : model.headlines) EXPECT_TRUE(headline.value.startsWith('0'));
    }
}

TEST_F(Today, NeedsComeInTheirOrderAndTheBenchSeesItsOwn) {
    shop->settings.quoteValidDays = 14;
    job("Bo", JobStatus::awaitingApproval, [&](Job& job) { job.quoteSentAt = three.plusDays(-15); });
    job("Anna", JobStatus::ready, readySince(shop.now - 30 * 24h));
    job("Anna", JobStatus::ready, readySince(shop.now - 30 * 24h + 1s));
    job("Anna", JobStatus::repairing, promised(three));
    job("Bo", JobStatus::diagnosing, promised(three.plusDays(-1)));
    const auto bill = [&](Job& job) {
        job.lineItems = {{.description = "Labour", .qty = 1, .unitPrice = 100}};
        job.invoiceNumber = "INV-1";
        job.invoiceDate = shop.now - 15 * 24h;
    };
    job("Bo", JobStatus::collected, bill);

    const TodayModel model = today();
    EXPECT_THAT(needs(model), ElementsAre("5 Late: Promised 04.03.2026", "4 Late: Promised 15:00",
                                          "2 Ready a long time: Waiting 30 days",
                                          "1 Quote expired: Quote expired 04.03.2026"));
    EXPECT_EQ(model.moreNeeds, 1);
    EXPECT_EQ(model.needs[0].customer, "Nord A/S");
    EXPECT_EQ(model.dueOrLate, 2);
    EXPECT_EQ(model.lateThisMonth, 2);
    EXPECT_THAT(needs(today(TodayView::bench)),
                ElementsAre("4 Late: Promised 15:00", "2 Ready a long time: Waiting 30 days"));
    EXPECT_TRUE(buildToday(*shop, "Bo", three, TodayView::bench).needs.size() ==
                2); // his late one and the quote

    const AttentionCounts counts = attentionCounts(*shop, shop.now);
    EXPECT_EQ(counts.late, 1); // the other was promised for today
    EXPECT_EQ(counts.total(), 3);
}

TEST_F(Today, ReadyTilesTellWhatIsDueAndForHowLong) {
    const auto ready = [&](int days, double price, double paid) {
        job("Bo", JobStatus::ready, [&](Job& job) {
            job.readyAt = shop.now - days * 24h;
            job.lineItems = {{.description = "Labour", .qty = 1, .unitPrice = price}};
            job.payments = {{.at = shop.now.plusDays(-1), .amount = paid, .method = "Card"}};
        });
    };
    ready(0, 100, 120);
    ready(29, 100, 60);
    ready(30, 100, 100);
    const TodayModel model = today(TodayView::counter);
    EXPECT_EQ(numbers(model.readyTiles), "3 2 1");
    EXPECT_EQ(model.readyTiles[0].tone, ReadyTone::long_);
    EXPECT_EQ(model.readyTiles[1].tone, ReadyTone::due);
    EXPECT_EQ(model.readyTiles[2].tone, ReadyTone::paid);
    EXPECT_EQ(model.readyTiles[2].balance, 0);
    EXPECT_THAT(headlines(model),
                ElementsAre("Ready to collect 3 40,00 kr. due", "Due today 0", "Waiting for an answer 0"));
    EXPECT_EQ(headlines(today())[0], "Money in today 0,00 kr. 04.03 · 280,00 kr.");
    EXPECT_EQ(model.moneyDays[12], 280);
    EXPECT_EQ(model.avgDaysToReady, 0); // not less, though they were ready before their check-in
    EXPECT_EQ(repairsMadeReady(*shop, shop.now).last(), 1);
    EXPECT_EQ(repairsMadeReady(*shop, shop.now.plusDays(-29)).last(), 1);
}

TEST_F(Today, EverybodyFindsTheirWork) {
    const auto touched = [&](int minutes, std::optional<Time> promise) {
        return [=, this](Job& job) { job.updatedAt = shop.now + minutes * 1min, job.promisedAt = promise; };
    };
    job("Anna", JobStatus::intake, touched(1, three));
    job("Anna", JobStatus::testing, touched(3, {}));
    job(" Bo ", JobStatus::diagnosing, touched(2, {}));
    job(" ", JobStatus::repairing, touched(4, {}));
    job("Anna", JobStatus::ready, touched(9, {}));
    const TodayModel model = today(TodayView::bench);
    EXPECT_EQ(numbers(model.benches), "2 3");
    EXPECT_EQ(model.myBench->job->number, "2");
    EXPECT_EQ(model.myBench->action, BenchAction::markReady);
    EXPECT_EQ(model.myBench->stage, 3);
    EXPECT_EQ(model.myBench->repair, "Broken");
    EXPECT_EQ(numbers(model.myQueue), "1 2");
    EXPECT_EQ(numbers(model.unassigned), "4");
    EXPECT_EQ(model.unassigned[0].action, BenchAction::take);
    EXPECT_THAT(headlines(model), ElementsAre("My jobs 2", "My late 1", "Due today 1"));
    QList<int> counts;
    for (const Stage& stage : model.stages) counts << stage.count;
    EXPECT_THAT(counts, ElementsAre(1, 1, 0, 2, 1));
}

TEST_F(Today, TheChecklistIsOfThisDayAlone) {
    job("Bo", JobStatus::ready, [&](Job& job) { job.promisedAt = three, job.pickupAt = three + 1h; });
    job("Bo", JobStatus::repairing, promised(Time::local(2026, 3, 6)));
    job("Bo", JobStatus::cancelled, promised(three));
    shop->addTodayNote("Water the plant", Time::local(2026, 3, 5));
    shop->addTodayNote("Yesterday's", Time::local(2026, 3, 4, 23, 59));
    PurchaseOrder order{.number = "PO-1", .supplier = " ", .expectedAt = three + 2h};
    order.lines = {{.qty = 2}, {.qty = 3}};
    shop->orders.push_back(std::make_shared<PurchaseOrder>(order));
    QStringList found;
    for (const CheckItem& item : today().checklist)
        found << item.title + " | " + item.subtitle + (item.done ? " | done" : "");
    EXPECT_THAT(found, ElementsAre("Water the plant | Anna", "Kite K1 promised to Ida | Job 1 | done",
                                   "Ida collects Kite K1 | Job 1", "Parts delivery | PO-1 · 5 items"));
}

TEST_F(Today, WhoMayNotSeeMoneySeesNone) {
    shop->settings.staff["Olga"] = {.pinHash = "x", .owner = true};
    shop->settings.staff["Anna"] = {.pinHash = "x"};
    shop->settings.staffLock = true;
    shop->signedIn = "Olga";
    shop->log("Hers");
    shop->signedIn = "Anna";
    shop->log("My own");
    const TodayModel model = today();
    EXPECT_TRUE(model.moneyDays.isEmpty() && model.moneyWeekBefore.isEmpty());
    EXPECT_EQ(model.headlines[0].label, "Ready to collect");
    ASSERT_EQ(model.activity.size(), 1u);
    EXPECT_EQ(model.activity[0]->text, "My own");

    // Each person's own view, and the owner's for those who may see it.
    EXPECT_EQ(resolveTodayView(*shop), TodayView::bench);
    setTodayView(*shop, TodayView::owner);
    EXPECT_EQ(resolveTodayView(*shop), TodayView::bench);
    setTodayView(*shop, TodayView::counter);
    EXPECT_EQ(resolveTodayView(*shop), TodayView::counter);
    markWhatsNewSeen(*shop);
    EXPECT_FALSE(whatsNewDue(*shop));
    shop->signedIn = "Olga";
    EXPECT_EQ(resolveTodayView(*shop), TodayView::owner);
    EXPECT_TRUE(whatsNewDue(*shop));
    shop->signedIn.reset();
    EXPECT_FALSE(whatsNewDue(*shop));
}

TEST_F(Today, WhatHappenedLongAgoElsewhereIsNoNews) {
    shop->log("Now");
    shop->activity.push_back(std::make_shared<ActivityEntry>(
        ActivityEntry{.at = shop.now.plusDays(-7), .text = "Last week, told by a notebook that slept"}));
    const TodayModel model = today();
    ASSERT_EQ(model.activity.size(), 2u);
    EXPECT_EQ(model.activity[0]->text, "Now");
}

TEST_F(Today, WithoutPinsTheComputerRemembersTheView) {
    const QString file = shop.path("today-" + shop->deviceId() + ".json");
    EXPECT_EQ(resolveTodayView(*shop), TodayView::owner);
    EXPECT_TRUE(whatsNewDue(*shop));
    setTodayView(*shop, TodayView::counter);
    markWhatsNewSeen(*shop);
    EXPECT_EQ(resolveTodayView(*shop), TodayView::counter);
    EXPECT_FALSE(whatsNewDue(*shop));
    QFile saved(file);
    ASSERT_TRUE(saved.open(QFile::ReadOnly));
    EXPECT_EQ(saved.readAll(),
              "{\"view\":\"counter\",\"seenVersion\":\"" + releaseNotes()[0].version.toUtf8() + "\"}");

    TestShop other;
    QFile broken(other.path("today-" + other->deviceId() + ".json"));
    ASSERT_TRUE(broken.open(QFile::WriteOnly));
    broken.write("{\"view\":\"kitchen\",\"seenVersion\":2}");
    broken.close();
    EXPECT_EQ(resolveTodayView(*other), TodayView::owner);
    EXPECT_TRUE(whatsNewDue(*other));
}

TEST_F(Today, FirstStepsTickThemselves) {
    const auto done = [&] {
        QString ticks;
        for (const StartProgress& progress : gettingStarted(*shop)) ticks += progress.done ? 'x' : '-';
        return ticks;
    };
    EXPECT_EQ(done(), "----x");
    shop->settings.demoIds = {owner->id};
    EXPECT_EQ(done(), "-----");
    shop->settings.businessName = "Quick Fix";
    shop->settings.printedOnce = true;
    shop->settings.lastAutoBackupAt = shop.now;
    job("Bo", JobStatus::intake);
    EXPECT_EQ(done(), "xxxx-");
    EXPECT_TRUE(gettingStartedVisible(*shop));
    shop->settings.demoIds.clear();
    EXPECT_FALSE(gettingStartedVisible(*shop));
}

TEST_F(Today, TheDayEndsAtMidnightWhenTheClockChanges) {
    // Summer time begins: this day has 23 hours where the clocks change.
    shop.now = Time::local(2026, 3, 29, 23, 30);
    job("Anna", JobStatus::repairing, promised(Time::local(2026, 3, 29, 23, 59)));
    job("Anna", JobStatus::repairing, promised(Time::local(2026, 3, 30)));
    EXPECT_EQ(today().checklist.size(), 1);
    EXPECT_EQ(today().moneyDays.size(), 14);
}

} // namespace
