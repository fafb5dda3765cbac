#pragma once

#include "models/activity_entry.h"
#include "models/job.h"
#include "models/purchase_order.h"
#include "models/records.h"
#include "models/staff_profile.h"
#include "models/today_note.h"

#include <variant>

class AppStore;

// What the Today page shows to one person at one moment. It is made anew each time, and nothing of it is
// kept.

// Something that somebody has to deal with now.
enum class NeedKind { late, readyLong, quoteExpired, unpaid };
constexpr auto textsOf(NeedKind) {
    return std::array{EnumText{"late", trLater("Late")}, EnumText{"readyLong", trLater("Ready a long time")},
                      EnumText{"quoteExpired", trLater("Quote expired")},
                      EnumText{"unpaid", trLater("Unpaid")}};
}
enum class NeedAction { call, delayMessage, remind, sendQuote, paymentReminder };
constexpr auto textsOf(NeedAction) {
    return std::array{
        EnumText{"call", trLater("Call")}, EnumText{"delayMessage", trLater("Message\4write one")},
        EnumText{"remind", trLater("Remind")}, EnumText{"sendQuote", trLater("Send quote again")},
        EnumText{"paymentReminder", trLater("Send reminder")}};
}
struct Need {
    NeedKind kind;
    Ref<Job> job;
    QString customer, device;
    QString detail; // Promised 15:00
    QList<NeedAction> actions;
};

enum class ReadyTone { due, paid, long_ }; // 30 days or more, whatever is due
struct ReadyTile {
    Ref<Job> job;
    QString customer, device;
    int days = 0; // since it became ready
    double balance = 0;
    ReadyTone tone;
};

enum class DeltaTone { bad, warn, neutral };
enum class JobsTarget { reports, open, late, mine, mineLate, ready, approval, schedule };
struct Headline {
    QString label, value;
    JobsTarget target; // what it opens
    DeltaTone tone = DeltaTone::neutral;
    QString detail = {};
};

struct CheckItem {
    Time at;
    QString title, subtitle;
    bool done = false;
    std::variant<Ref<Job>, Ref<PurchaseOrder>, Ref<TodayNote>> source;
};

struct Stage {
    QString label;
    JobStatus status;
    int count = 0;
};

enum class BenchAction { take, sendQuote, markReady, open };
constexpr auto textsOf(BenchAction) {
    return std::array{EnumText{"take", trLater("Take it")}, EnumText{"sendQuote", trLater("Send quote")},
                      EnumText{"markReady", trLater("Mark ready")}, EnumText{"open", trLater("Open")}};
}
struct BenchJob {
    Ref<Job> job;
    QString device, repair;
    int stage = 1; // of four steps
    BenchAction action;
};

enum class BackupProblem { failed, copyMissed };
std::optional<BackupProblem> backupProblem(const AppStore& shop);

struct TodayModel {
    std::optional<BackupProblem> backupProblem;
    TodayView view;
    QList<Headline> headlines;
    QList<Need> needs; // the first four
    int moreNeeds = 0;
    // Money in of fourteen days, the last one today, and of the fourteen that ended a week earlier. Both
    // empty for who may not see money.
    QList<double> moneyDays, moneyWeekBefore;
    QList<Stage> stages;
    std::optional<double> avgDaysToReady; // of what became ready this month
    int lateThisMonth = 0;
    QList<ReadyTile> readyTiles; // longest waiting first
    QList<BenchJob> benches;     // for each technician the job touched last, at most four
    std::optional<BenchJob> myBench;
    QList<BenchJob> myQueue; // with the one on the bench, earliest promise first
    QList<BenchJob> unassigned;
    Records<Job> waitingQuotes; // oldest first
    int dueOrLate = 0;
    QList<CheckItem> checklist;
    Records<ActivityEntry> activity; // the newest five
};

// `signedInName` is whoever works now: AppStore::actor().
TodayModel buildToday(const AppStore& shop, const QString& signedInName, Time now, TodayView view);

// How many repairs were made ready on each of fourteen days.
QList<double> repairsMadeReady(const AppStore& shop, Time lastDay);

// The money that came in this month beside what the shop wants to reach; a goal of 0 is none.
struct MonthGoal {
    double goal = 0, revenue = 0;
    double reached() const; // 0 to 1
};
MonthGoal monthGoal(const AppStore& shop, Time now);

// What the bell counts, for the whole shop.
struct AttentionCounts {
    int late = 0; // promised for an earlier day
    int overdue = 0, lowStock = 0, quotes = 0;
    int overdrawn = 0; // gift cards that paid on two computers at once; the main computer tells
    int total() const { return late + overdue + lowStock + quotes + overdrawn; }
};
AttentionCounts attentionCounts(const AppStore& shop, Time now);

// The job that such a card paid for last: its payment can be removed there.
Ref<Job> jobOfOverdrawnCard(const AppStore& shop);
