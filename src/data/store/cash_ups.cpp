#include "data/store.h"
#include "data/takings.h"
#include "models/format.h"

// The close of a day.

// The last one: a day may be closed again, and the shop's computers keep their lists in different orders.
Ref<CashUp> AppStore::cashUpFor(Time day) const {
    Ref<CashUp> last;
    for (const Ref<CashUp>& one : cashUps)
        if (one->day.sameDay(day) && (!last || one->at >= last->at)) last = one;
    return last;
}

Ref<CashUp> AppStore::closeDay(Time day, std::optional<double> countedCash, const QString& note) {
    const Edit edit(*this);
    requireMain();
    const DayTakings taken = takings(*this, day);
    CashUp closed;
    closed.day = taken.day;
    closed.byMethod = taken.byMethod;
    closed.cashFloat = settings.cashFloat;
    closed.paidOut = taken.paidOut;
    closed.expectedCash = taken.inDrawer(settings.cashFloat);
    closed.countedCash = countedCash;
    closed.salesCount = int(taken.sales.size());
    closed.paymentsCount = taken.paymentsCount;
    closed.by = actor();
    closed.note = note;
    log(tr("Day closed: {day}", {{"day", fmtDate(closed.day)}}));
    return add(std::move(closed));
}
