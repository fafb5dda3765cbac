#include "data/store.h"
#include "data/takings.h"
#include "models/format.h"

// The close of a day.

Ref<CashUp> AppStore::cashUpFor(Time day) const {
    const auto found =
        std::find_if(cashUps.rbegin(), cashUps.rend(), [&](const auto& c) { return c->day.sameDay(day); });
    return found == cashUps.rend() ? Ref<CashUp>() : *found;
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
    closed.expectedCash = taken.cash + settings.cashFloat - taken.paidOut;
    closed.countedCash = countedCash;
    closed.salesCount = int(taken.sales.size());
    closed.paymentsCount = taken.paymentsCount;
    closed.by = actor();
    closed.note = note;
    log(tr("Day closed: {day}", {{"day", fmtDate(closed.day)}}));
    return add(std::move(closed));
}
