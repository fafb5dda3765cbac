#pragma once

#include "models/new_id.h"
#include "models/ordered_map.h"
#include "util/time.h"

#include <optional>

// The close of one day at the counter.
struct CashUp {
    QString id = newId();
    Time day = Time::now();
    Time at = Time::now();
    OrderedMap<double> byMethod; // takings; may be negative
    double expectedCash = 0;     // in the drawer
    double paidOut = 0;          // for purchases
    std::optional<double> countedCash;
    double cashFloat = 0;
    int salesCount = 0;
    int paymentsCount = 0;
    QString by;
    QString note;

    double total() const;

    template <class V> void fields(V& v);
};
