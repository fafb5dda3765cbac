#include "data/store.h"
#include "models/format.h"

#include <QHash>
#include <limits>

// What came in, day by day, and the close of a day.

namespace {

enum class Source { payment, refund, sale, giftCard, voidedSale };

// Money that came in, or went back out when it is negative.
struct Money {
    Time at;
    double amount;
    const QString& method;
    Source source;
    const CreditNote* refund = nullptr;
};

// Tells of all the money that moved from one time until before another. What customers pay with credit or a
// gift card came in earlier, and what they get back that way stays in the shop.
template <class Tell> void eachMoney(const AppStore& shop, Time from, Time to, Tell tell) {
    const auto within = [=](Time at) { return at >= from && at < to; };
    QHash<QString, bool> known;
    const auto isMoney = [&](const QString& method) {
        const auto at = known.constFind(method);
        return at != known.cend() ? *at : *known.insert(method, !shop.isVoucherMethod(method));
    };
    const auto tellRefunds = [&](const QList<CreditNote>& notes) {
        for (const CreditNote& note : notes)
            if (note.refundAmount != 0 && within(note.date) && isMoney(note.refundMethod))
                tell(Money{note.date, -note.refundAmount, note.refundMethod, Source::refund, &note});
    };
    for (const Ref<Job>& job : shop.jobs) {
        for (const Payment& payment : std::as_const(job->payments))
            if (within(payment.at) && isMoney(payment.method))
                tell(Money{payment.at, payment.amount, payment.method, Source::payment});
        tellRefunds(job->creditNotes);
    }
    for (const Ref<Sale>& sale : shop.sales) tellRefunds(sale->creditNotes);
    for (const Ref<Sale>& sale : shop.sales) {
        if (sale->voidedAt && sale->voidedAt->sameDay(sale->at)) continue;
        if (within(sale->at)) tell(Money{sale->at, sale->amountPaid(), sale->method, Source::sale});
        if (sale->voidedAt && within(*sale->voidedAt))
            tell(Money{*sale->voidedAt, -sale->amountPaid(), sale->method, Source::voidedSale});
    }
    for (const Ref<GiftCard>& card : shop.giftCards)
        if (within(card->issuedAt)) tell(Money{card->issuedAt, card->amount, card->method, Source::giftCard});
}

} // namespace

double DayTakings::total() const {
    double sum = 0;
    for (const auto& [method, amount] : byMethod) sum += amount;
    return sum;
}

DayTakings AppStore::takings(Time day) const {
    DayTakings taken{.day = day.startOfDay()};
    const Time end = day.plusDays(1).startOfDay();
    const auto today = [&](Time at) { return at >= taken.day && at < end; };

    eachMoney(*this, taken.day, end, [&](const Money& money) {
        taken.byMethod[settings.methodName(money.method)] += money.amount;
        if (money.source == Source::payment) ++taken.paymentsCount;
        if (money.refund) taken.refunds.append(*money.refund);
    });
    for (const Ref<Sale>& sale : sales) {
        const bool voidedToday = sale->voidedAt && today(*sale->voidedAt);
        if (voidedToday) ++taken.voided;
        if (today(sale->at) && !voidedToday) taken.sales.push_back(sale);
    }
    for (const auto& [method, amount] : taken.byMethod)
        if (isCashMethod(method)) taken.cash += amount; // however it was written
    for (const Ref<Purchase>& purchase : purchases)
        if (today(purchase->date) && !purchase->method.isEmpty() && isCashMethod(purchase->method))
            taken.paidOut += purchase->local().gross;
    return taken;
}

Ref<CashUp> AppStore::cashUpFor(Time day) const {
    const auto found =
        std::find_if(cashUps.rbegin(), cashUps.rend(), [&](const auto& c) { return c->day.sameDay(day); });
    return found == cashUps.rend() ? Ref<CashUp>() : *found;
}

Ref<CashUp> AppStore::closeDay(Time day, std::optional<double> countedCash, const QString& note) {
    const Edit edit(*this);
    requireMain();
    const DayTakings taken = takings(day);
    CashUp closed;
    closed.day = taken.day;
    closed.byMethod = taken.byMethod;
    closed.cashFloat = settings.cashFloat;
    closed.paidOut = taken.paidOut;
    closed.expectedCash = taken.cash + settings.cashFloat - taken.paidOut;
    closed.countedCash = countedCash;
    closed.salesCount = int(taken.sales.size());
    closed.paymentsCount = taken.paymentsCount;
    closed.by = actor();
    closed.note = note;
    log(tr("Day closed: {day}", {{"day", fmtDate(closed.day)}}));
    return add(std::move(closed));
}

std::map<Time, double> AppStore::moneyInByDay(Time from, Time to) const {
    std::map<Time, double> days;
    eachMoney(*this, from, to, [&](const Money& money) { days[money.at.startOfDay()] += money.amount; });
    return days;
}

// Collected without an invoice or a payment: taken as paid when it was collected.
static bool countsAsPaid(const Job& job, Time from) {
    return job.status == JobStatus::collected && job.payments.isEmpty() && !job.invoiceNumber &&
           job.creditedInvoices.isEmpty() && job.completedAt.value_or(job.updatedAt) >= from;
}

double AppStore::revenueSince(Time from) const {
    double sum = 0;
    const Time ever = Time::fromMicros(std::numeric_limits<qint64>::max());
    eachMoney(*this, from, ever, [&](const Money& money) {
        if (money.source != Source::giftCard) sum += money.amount;
    });
    for (const Ref<Job>& job : jobs)
        if (countsAsPaid(*job, from)) sum += job->totals(settings).gross;
    return sum;
}
