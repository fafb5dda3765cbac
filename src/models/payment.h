#pragma once

#include "models/new_id.h"
#include "util/time.h"

// Money received for a job.
struct Payment {
    QString id = newId();
    Time at = Time::now();
    double amount = 0; // handed over
    QString method;
    QString note; // the card's code when paid with a gift card
    // What cash rounding adds to the amount that is settled: negative when the customer paid a rounded-up
    // amount. On a Sale it is the other way round.
    double rounding = 0;

    bool withoutPoints = false; // none were earned, so none are lost with it

    double settles() const { return amount + rounding; }

    template <class V> void fields(V& v);
};
