#include "data/today.h"
#include "data/job_names.h"
#include "data/store.h"
#include "data/takings.h"
#include "models/format.h"
#include "util/money.h"

#include <algorithm>
#include <limits>

namespace {

constexpr int chartDays = 14, longDays = 30;
constexpr qsizetype mostNeeds = 4, mostBenches = 4, mostActivity = 5;

// Compared with times in loops over all records: asking each for its date is slow.
struct Span {
    Time from, to;
    bool contains(std::optional<Time> at) const { return at && *at >= from && *at < to; }
};
Span dayOf(Time now) { return {now.startOfDay(), now.plusDays(1).startOfDay()}; }
Span monthOf(Time now) {
    return {Time::local(now.year(), now.month()), Time::local(now.year(), now.month() + 1)};
}

template <class When> Records<Job> earliestFirst(Records<Job> jobs, When when) {
    std::ranges::stable_sort(jobs, {}, [&](const Ref<Job>& job) { return when(*job); });
    return jobs;
}

class Maker {
public:
    Maker(const AppStore& shop, const QString& me, Time now, TodayView view)
        : shop(shop)
        , me(me)
        , now(now)
        , today(dayOf(now))
        , month(monthOf(now))
        , bench(view == TodayView::bench)
        , maySeeMoney(shop.can(Permission::reports)) {
        made.view = view;
    }

    TodayModel make() {
        for (const Ref<Job>& job : shop.jobs) sort(job);
        std::ranges::stable_sort(onTheGo, std::greater(), [](const Ref<Job>& job) { return job->updatedAt; });
        ready = earliestFirst(std::move(ready),
                              [](const Job& job) { return job.readyAt.value_or(job.updatedAt); });
        made.backupProblem = backupProblem(shop);
        needs();
        if (maySeeMoney) money();
        readyTiles();
        benches();
        made.waitingQuotes = earliestFirst(
            std::move(waiting), [](const Job& job) { return job.quoteSentAt.value_or(job.updatedAt); });
        thisMonth();
        stages();
        checklist();
        activity();
        headlines();
        return std::move(made);
    }

private:
    void sort(const Ref<Job>& job) {
        if (month.contains(job->readyAt)) readyThisMonth(*job);
        if (job->status == JobStatus::cancelled) return;
        if (job->status < JobStatus::ready) onTheGo.push_back(job);
        if (job->status == JobStatus::ready) ready.push_back(job);
        if (job->status == JobStatus::awaitingApproval) waiting.push_back(job);
        if (isOpen(job->status)) ++count[size_t(job->status)];
        if (!bench && job->isOverdue(shop.settings, now)) overdue.push_back(job);
        if (today.contains(job->promisedAt)) promised.push_back(job);
        if (today.contains(job->pickupAt)) pickups.push_back(job);
        if (month.contains(job->promisedAt) && wasLate(*job)) ++made.lateThisMonth;
    }
    bool wasLate(const Job& job) const {
        return job.readyAt ? *job.readyAt > *job.promisedAt : job.isLateAtWork(now);
    }
    void readyThisMonth(const Job& job) {
        using std::chrono::minutes;
        // The date of the check-in can be changed later, to one after the repair.
        const Time::Span took = std::max(*job.readyAt - job.createdAt, Time::Span(0));
        daysToReady += double(std::chrono::duration_cast<minutes>(took).count()) / 1440;
        ++madeReady;
    }
    void thisMonth() {
        if (madeReady) made.avgDaysToReady = daysToReady / madeReady;
    }

    bool isMine(const Job& job) const { return job.technician == me; }
    bool concernsMe(const Job& job) const { return !bench || isMine(job); }

    // --- What needs somebody ---

    void needs() {
        const auto promise = [](const Job& job) { return *job.promisedAt; };
        const auto due = [](const Job& job) { return *job.dueDate(); };
        Records<Job> late;
        for (const Ref<Job>& job : onTheGo)
            if (concernsMe(*job) && job->isLateAtWork(now)) late.push_back(job);
        for (const Ref<Job>& job : earliestFirst(std::move(late), promise))
            need(NeedKind::late, job, {NeedAction::call, NeedAction::delayMessage});
        for (const Ref<Job>& job : ready)
            if (concernsMe(*job) && job->daysWaiting(now) >= longDays)
                need(NeedKind::readyLong, job, {NeedAction::remind});
        for (const Ref<Job>& job : waiting)
            if (concernsMe(*job) && job->quoteExpired(shop.settings, now))
                need(NeedKind::quoteExpired, job, {NeedAction::sendQuote});
        for (const Ref<Job>& job : earliestFirst(std::move(overdue), due))
            need(NeedKind::unpaid, job, {NeedAction::paymentReminder});
    }
    void need(NeedKind kind, const Ref<Job>& job, const QList<NeedAction>& actions) {
        if (made.needs.size() == mostNeeds)
            ++made.moreNeeds;
        else
            made.needs << Need{
                kind, job, customerName(shop, *job), deviceName(shop, *job), detail(kind, *job), actions};
    }
    QString detail(NeedKind kind, const Job& job) const {
        switch (kind) {
        case NeedKind::late:
            return today.contains(job.promisedAt)
                       ? tr("Promised {time}", {{"time", fmtTime(*job.promisedAt)}})
                       : tr("Promised {date}", {{"date", fmtDate(*job.promisedAt)}});
        case NeedKind::readyLong: return tr("Waiting {n} days", {{"n", job.daysWaiting(now)}});
        case NeedKind::quoteExpired:
            return tr("Quote expired {date}", {{"date", fmtDate(*job.quoteValidUntil(shop.settings))}});
        case NeedKind::unpaid:
            return tr("{amount} overdue", {{"amount", fmtMoney(job.balance(shop.settings))}});
        }
        return {};
    }

    // --- Money, and what is ready ---

    void money() {
        const auto days = moneyInByDay(shop, now.plusDays(-20).startOfDay(), today.to);
        const auto moneyOn = [&](int day) {
            const auto found = days.find(now.plusDays(day).startOfDay());
            return found == days.end() ? 0 : found->second;
        };
        for (int day = 1 - chartDays; day <= 0; ++day) {
            made.moneyDays << moneyOn(day);
            made.moneyWeekBefore << moneyOn(day - 7);
        }
    }

    void readyTiles() {
        for (const Ref<Job>& job : ready) {
            const int days = job->daysWaiting(now);
            const double balance = std::max(job->balance(shop.settings), 0.0);
            const ReadyTone tone = days >= longDays           ? ReadyTone::long_
                                   : balance > moneyTolerance ? ReadyTone::due
                                                              : ReadyTone::paid;
            made.readyTiles << ReadyTile{job, customerName(shop, *job), deviceName(shop, *job), days, balance,
                                         tone};
        }
    }

    // --- Who works on what ---

    void benches() {
        QSet<QString> seen;
        Records<Job> queue;
        for (const Ref<Job>& job : onTheGo) {
            const QString technician = job->technician.trimmed();
            if (technician.isEmpty()) {
                made.unassigned << benchJob(job);
            } else if (made.benches.size() < mostBenches && !seen.contains(technician)) {
                seen.insert(technician);
                made.benches << benchJob(job);
            }
            if (isMine(*job)) queue.push_back(job);
        }
        mine = queue;
        if (!mine.empty()) made.myBench = benchJob(mine.front());
        const Time never = Time::fromMicros(std::numeric_limits<qint64>::max());
        for (const Ref<Job>& job :
             earliestFirst(std::move(queue), [=](const Job& job) { return job.promisedAt.value_or(never); }))
            made.myQueue << benchJob(job);
    }
    BenchJob benchJob(const Ref<Job>& job) const {
        const QString title = job->repairTitle.trimmed();
        const bool atWork = job->status == JobStatus::repairing || job->status == JobStatus::testing;
        const BenchAction action = job->technician.trimmed().isEmpty()    ? BenchAction::take
                                   : job->status == JobStatus::diagnosing ? BenchAction::sendQuote
                                   : atWork                               ? BenchAction::markReady
                                                                          : BenchAction::open;
        const int stage = job->status == JobStatus::intake ? 1 : atWork ? 3 : 2;
        return {job, deviceName(shop, *job), title.isEmpty() ? job->problem.trimmed() : title, stage, action};
    }

    void stages() {
        count[size_t(JobStatus::repairing)] += count[size_t(JobStatus::testing)];
        for (const JobStatus status : {JobStatus::intake, JobStatus::diagnosing, JobStatus::awaitingApproval,
                                       JobStatus::repairing, JobStatus::ready})
            made.stages << Stage{labelOf(status), status, count[size_t(status)]};
    }

    // --- The day's list, and what happened last ---

    void checklist() {
        for (const Ref<Job>& job : promised) {
            const bool done = job->status >= JobStatus::ready;
            made.checklist << CheckItem{*job->promisedAt, tr("{device} promised to {name}", names(*job)),
                                        tr("Job {job}", {{"job", job->number}}), done, job};
        }
        for (const Ref<Job>& job : pickups) {
            const bool done = job->status == JobStatus::collected;
            made.checklist << CheckItem{*job->pickupAt, tr("{name} collects {device}", names(*job)),
                                        tr("Job {job}", {{"job", job->number}}), done, job};
        }
        for (const Ref<PurchaseOrder>& order : shop.orders)
            if (order->status != OrderStatus::cancelled && today.contains(order->expectedAt))
                made.checklist << CheckItem{*order->expectedAt, tr("Parts delivery"), delivery(*order),
                                            order->status == OrderStatus::received, order};
        for (const Ref<TodayNote>& note : shop.todayNotes)
            if (today.contains(note->at))
                made.checklist << CheckItem{note->at, note->text, note->by, note->done, note};
        std::ranges::stable_sort(made.checklist, {}, &CheckItem::at);
    }
    Params names(const Job& job) const {
        const Ref<Customer> customer = shop.customer(job.customerId);
        return {{"device", deviceName(shop, job)},
                {"name", customer ? firstName(*customer) : tr("Unknown customer")}};
    }
    static QString delivery(const PurchaseOrder& order) {
        const QString supplier = order.supplier.trimmed();
        int items = 0;
        for (const OrderLine& line : order.lines) items += line.qty;
        return tr("{supplier} · {n} items",
                  {{"supplier", supplier.isEmpty() ? order.number : supplier}, {"n", items}});
    }

    void activity() {
        Records<ActivityEntry>& newest = made.activity;
        for (auto entry = shop.activity.rbegin(); entry != shop.activity.rend(); ++entry) {
            if (!maySeeMoney && (*entry)->user != me) continue;
            // A computer that was away brings old ones late.
            const auto isOlder = [&](const auto& other) { return other->at < (*entry)->at; };
            newest.insert(std::ranges::find_if(newest, isOlder), *entry);
            if (qsizetype(newest.size()) > mostActivity) newest.pop_back();
        }
    }

    // --- Headlines ---

    void headlines() {
        const Records<Job>& counted = bench ? mine : onTheGo;
        int late = 0, dueToday = 0;
        for (const Ref<Job>& job : counted) {
            const bool isLate = job->isLateAtWork(now), isDue = today.contains(job->promisedAt);
            late += isLate;
            dueToday += isDue;
            made.dueOrLate += isLate || isDue;
        }
        const Headline due{tr("Due today"), QString::number(dueToday), JobsTarget::schedule};
        if (bench)
            made.headlines = {{tr("My jobs"), QString::number(mine.size()), JobsTarget::mine},
                              lateHeadline(tr("My late"), late, JobsTarget::mineLate),
                              due};
        else if (made.view == TodayView::owner && maySeeMoney)
            made.headlines = {moneyHeadline(),
                              {tr("Jobs on the go"), QString::number(onTheGo.size()), JobsTarget::open},
                              lateHeadline(tr("Late"), late, JobsTarget::late),
                              readyHeadline()};
        else
            made.headlines = {readyHeadline(),
                              due,
                              {tr("Waiting for an answer"), QString::number(made.waitingQuotes.size()),
                               JobsTarget::approval}};
    }
    static Headline lateHeadline(const QString& label, int late, JobsTarget target) {
        return {label, QString::number(late), target, late ? DeltaTone::bad : DeltaTone::neutral};
    }
    // With the last day before today on which money came in.
    Headline moneyHeadline() const {
        Headline headline{tr("Money in today"), fmtMoney(made.moneyDays.last()), JobsTarget::reports};
        for (int day = -1; day > -chartDays && headline.detail.isEmpty(); --day)
            if (const double money = made.moneyDays[chartDays - 1 + day]; money > moneyTolerance)
                headline.detail = shortDay(now.plusDays(day)) + " · " + fmtMoney(money);
        return headline;
    }
    Headline readyHeadline() const {
        double due = 0;
        for (const ReadyTile& tile : made.readyTiles) due += tile.balance;
        Headline headline{tr("Ready to collect"), QString::number(made.readyTiles.size()), JobsTarget::ready};
        if (due > moneyTolerance) {
            headline.tone = DeltaTone::warn;
            headline.detail = tr("{amount} due", {{"amount", fmtMoney(due)}});
        }
        return headline;
    }

    const AppStore& shop;
    const QString me;
    const Time now;
    const Span today, month;
    const bool bench, maySeeMoney;
    TodayModel made;
    Records<Job> onTheGo, mine; // touched last first
    Records<Job> ready;         // longest waiting first
    Records<Job> waiting, overdue, promised, pickups;
    std::array<int, size_t(JobStatus::cancelled)> count{}; // by status
    double daysToReady = 0;
    int madeReady = 0;
};

} // namespace

std::optional<BackupProblem> backupProblem(const AppStore& shop) {
    if (!shop.autoBackupError().isEmpty()) return BackupProblem::failed;
    return shop.copyMissed() ? std::optional(BackupProblem::copyMissed) : std::nullopt;
}

TodayModel buildToday(const AppStore& shop, const QString& signedInName, Time now, TodayView view) {
    return Maker(shop, signedInName, now, view).make();
}

QList<double> repairsMadeReady(const AppStore& shop, Time lastDay) {
    QList<Time> midnights;
    for (int day = 1 - chartDays; day <= 1; ++day) midnights << lastDay.plusDays(day).startOfDay();
    QList<double> days(chartDays, 0);
    for (const Ref<Job>& job : shop.jobs) {
        if (!job->readyAt || job->status == JobStatus::cancelled) continue;
        const auto next = std::ranges::upper_bound(midnights, *job->readyAt);
        if (next != midnights.begin() && next != midnights.end()) ++days[next - midnights.begin() - 1];
    }
    return days;
}

double MonthGoal::reached() const { return goal > 0 ? std::clamp(revenue / goal, 0.0, 1.0) : 0; }

MonthGoal monthGoal(const AppStore& shop, Time now) {
    return {shop.settings.monthlyGoal, revenueSince(shop, monthOf(now).from)};
}

AttentionCounts attentionCounts(const AppStore& shop, Time now) {
    const Time today = now.startOfDay();
    AttentionCounts counts;
    for (const Ref<Job>& job : shop.jobs) {
        counts.late += job->isLate(now) && *job->promisedAt < today;
        counts.quotes += job->status == JobStatus::awaitingApproval;
        counts.overdue +=
            job->status != JobStatus::cancelled && job->invoiceNumber && job->isOverdue(shop.settings, now);
    }
    for (const Ref<PriceItem>& item : shop.items) counts.lowStock += item->lowStock();
    if (!shop.memberClient)
        for (const Ref<GiftCard>& card : shop.giftCards) counts.overdrawn += card->isOverdrawn();
    return counts;
}

Ref<Job> jobOfOverdrawnCard(const AppStore& shop) {
    const auto card =
        std::ranges::find_if(shop.giftCards, [](const auto& one) { return one->isOverdrawn(); });
    if (card == shop.giftCards.end()) return {};
    Ref<Job> last;
    Time lastAt;
    for (const Ref<Job>& job : shop.jobs)
        for (const Payment& payment : job->payments)
            if (payment.note == (*card)->code && shop.isGiftCardMethod(payment.method) &&
                (!last || payment.at > lastAt))
                last = job, lastAt = payment.at;
    return last;
}
