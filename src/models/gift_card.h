#pragma once

#include "models/new_id.h"
#include "util/money.h"
#include "util/time.h"

struct GiftCard {
    static constexpr std::chrono::hours validity{24 * 1096};

    QString id = newId();
    QString code; // ABCD-EFGH
    double amount = 0;
    double balance = amount;
    Time issuedAt = Time::now();
    Time expires = issuedAt + validity;
    QString method; // with which it was paid
    QString seller;

    bool expiredAt(Time at) const { return at >= expires; }
    bool isOverdrawn() const { return balance < -moneyTolerance; } // two computers took it at once

    template <class V> void fields(V& v);
};
