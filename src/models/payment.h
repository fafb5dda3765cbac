#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <optional>

// Money received for a job, or given back when it is negative.
struct Payment {
    QString id = newId();
    Time at = Time::now();
    double amount = 0; // handed over
    QString method;
    QString note; // the card's code when paid with a gift card
    // What cash rounding adds to the amount that is settled: negative when the customer paid a rounded-up
    // amount. On a Sale it is the other way round.
    double rounding = 0;
    // What the customer's points changed by; older payments don't say it.
    std::optional<double> points;

    double settles() const { return amount + rounding; }
    bool isBack() const { return settles() < 0; }

    template <class V> void fields(V& v);
};
