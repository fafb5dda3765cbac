#include "data/takings.h"
#include "data/store.h"
#include "util/money.h"

#include <limits>

namespace {

class Methods {
public:
    struct Method {
        QString name;
        bool isMoney = true;
    };

    explicit Methods(const AppStore& shop)
        : shop(shop) {
        for (const QString& offered : shop.settings.paymentMethods) of(offered); // written as the shop does
    }
    // Asked once for each way of writing: a shop of many years has tens of thousands of payments.
    const Method& of(const QString& written) {
        const auto found = known.constFind(written);
        if (found != known.cend()) return *found;
        const QString name = shop.settings.methodName(written);
        QString& first = names[name.toLower()];
        if (first.isEmpty()) first = name;
        return *known.insert(written, {first, !shop.isVoucherMethod(written)});
    }

private:
    const AppStore& shop;
    QHash<QString, QString> names;
    QHash<QString, Method> known;
};

} // namespace

void eachMoneyMove(const AppStore& shop, Time from, Time to,
                   const std::function<void(const MoneyMove&)>& tell) {
    Methods methods(shop);
    const auto within = [=](Time at) { return at >= from && at < to; };
    const auto tellRefunds = [&](const QList<CreditNote>& notes) {
        for (const CreditNote& note : notes) {
            if (note.refundAmount == 0 || !within(note.date)) continue;
            const Methods::Method& method = methods.of(note.refundMethod);
            if (method.isMoney) tell({note.date, -note.refundAmount, method.name, MoneyMove::refund, &note});
        }
    };
    for (const Ref<Job>& job : shop.jobs) {
        for (const Payment& payment : job->payments) {
            if (!within(payment.at)) continue;
            const Methods::Method& method = methods.of(payment.method);
            if (method.isMoney)
                tell({payment.at, payment.amount, method.name,
                      payment.isBack() ? MoneyMove::refund : MoneyMove::payment});
        }
        tellRefunds(job->creditNotes);
    }
    for (const Ref<Sale>& sale : shop.sales) {
        tellRefunds(sale->creditNotes);
        const bool made = within(sale->at), voided = sale->voidedAt && within(*sale->voidedAt);
        if ((!made && !voided) || (sale->voidedAt && sale->voidedAt->sameDay(sale->at))) continue;
        const QString& method = methods.of(sale->method).name;
        if (made) tell({sale->at, sale->amountPaid(), method, MoneyMove::sale});
        if (voided) tell({*sale->voidedAt, -sale->amountPaid(), method, MoneyMove::voidedSale});
    }
    for (const Ref<GiftCard>& card : shop.giftCards)
        if (within(card->issuedAt))
            tell({card->issuedAt, card->amount, methods.of(card->method).name, MoneyMove::giftCard});
}

double DayTakings::total() const {
    double sum = 0;
    for (const auto& [method, amount] : byMethod) addMoney(sum, amount);
    return sum;
}

DayTakings takings(const AppStore& shop, Time day) {
    DayTakings taken{.day = day.startOfDay()};
    const Time end = day.plusDays(1).startOfDay();
    const auto today = [&](Time at) { return at >= taken.day && at < end; };

    eachMoneyMove(shop, taken.day, end, [&](const MoneyMove& money) {
        addMoney(taken.byMethod[money.method], money.amount);
        if (money.source == MoneyMove::payment) ++taken.paymentsCount;
        if (money.refunded)
            taken.refunds.append(*money.refunded);
        else if (money.source == MoneyMove::refund)
            ++taken.paymentsBack;
    });
    for (const Ref<Sale>& sale : shop.sales) {
        const bool voidedToday = sale->voidedAt && today(*sale->voidedAt);
        if (voidedToday) ++taken.voided;
        if (today(sale->at) && !voidedToday) taken.sales.push_back(sale);
    }
    for (const auto& [method, amount] : taken.byMethod)
        if (shop.isCashMethod(method)) taken.cash += amount;
    for (const Ref<Purchase>& purchase : shop.purchases)
        if (today(purchase->date) && !purchase->method.isEmpty() && shop.isCashMethod(purchase->method))
            taken.paidOut += purchase->local().gross;
    return taken;
}

std::map<Time, double> moneyInByDay(const AppStore& shop, Time from, Time to) {
    std::map<Time, double> days;
    eachMoneyMove(shop, from, to,
                  [&](const MoneyMove& money) { addMoney(days[money.at.startOfDay()], money.amount); });
    return days;
}

// Collected without an invoice or a payment: taken as paid when it was collected.
static bool countsAsPaid(const Job& job, Time from) {
    if (job.status != JobStatus::collected || !job.payments.isEmpty() || job.invoiceNumber) return false;
    const auto sold = job.soldAt();
    return sold && *sold >= from;
}

double revenueSince(const AppStore& shop, Time from) {
    double sum = 0;
    const Time ever = Time::fromMicros(std::numeric_limits<qint64>::max());
    eachMoneyMove(shop, from, ever, [&](const MoneyMove& money) {
        if (money.source != MoneyMove::giftCard) sum += money.amount;
    });
    for (const Ref<Job>& job : shop.jobs)
        if (countsAsPaid(*job, from)) sum += job->totals(shop.settings).gross;
    return sum;
}
