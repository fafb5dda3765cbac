#include "models/cash_up.h"

#include "models/fields.h"
#include "util/money.h"

double CashUp::total() const {
    double sum = 0;
    for (const auto& [method, amount] : byMethod) addMoney(sum, amount);
    return sum;
}

template <class V> void CashUp::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("day", day);
    v("at", at);
    v("byMethod", byMethod);
    v("expectedCash", expectedCash);
    v("countedCash", countedCash);
    v("cashFloat", cashFloat);
    v("salesCount", salesCount);
    v("paymentsCount", paymentsCount);
    v("paidOut", paidOut);
    v("by", by);
    v("note", note);
}
QUELMO_FIELDS(CashUp)
