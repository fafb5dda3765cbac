#pragma once

#include "models/credit_note.h"
#include "models/ordered_map.h"
#include "models/records.h"

#include <functional>
#include <map>

class AppStore;
struct Sale;

// The money that comes in.

// Money that came in, or went back out when it is negative.
struct MoneyMove {
    enum Source { payment, refund, sale, giftCard, voidedSale };
    Time at;
    double amount;
    QString method; // the same name however somebody wrote it
    Source source;
    const CreditNote* refunded = nullptr;
};
// Tells of all the money that moved from one time until before another: the one source of every figure about
// money received. What customers pay with credit or a gift card came in earlier, and what they get back that
// way stays in the shop. A sale voided on its own day moved nothing; later, the money went back on that day.
void eachMoneyMove(const AppStore& shop, Time from, Time to,
                   const std::function<void(const MoneyMove&)>& tell);

// The money of one calendar day, as the close of day shows it.
struct DayTakings {
    Time day; // its midnight
    OrderedMap<double> byMethod;
    Records<Sale> sales;
    int paymentsCount = 0; // for repairs
    int paymentsBack = 0;  // given back of them, without a credit note
    double paidOut = 0;    // cash for purchases
    double cash = 0;
    int voided = 0;
    QList<CreditNote> refunds;

    double total() const;
    double inDrawer(double cashFloat) const { return cashFloat + cash - paidOut; } // expected
};
DayTakings takings(const AppStore& shop, Time day);

std::map<Time, double> moneyInByDay(const AppStore& shop, Time from, Time to); // by midnight

// What counts towards the month's goal: the money for repairs and sales, and repairs that were collected
// without any record of their payment. A gift card counts as neither when it is sold nor when it pays.
double revenueSince(const AppStore& shop, Time from);
