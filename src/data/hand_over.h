#pragma once

#include "data/store.h"

// What a customer who collects a device pays, and how. Worked out from the job as it stands, so that a
// payment that came in meanwhile counts.

struct HandOverTerms {
    QString method = {};             // as the settings list it; empty: not chosen yet
    std::optional<double> part = {}; // pays so much now, and the rest later
    bool withoutPayment = false;     // pays everything later
    bool useCredit = false;          // the customer's credit pays first
};

struct HandOverAmounts {
    double credit = 0;   // paid with the customer's credit
    double due = 0;      // what is to pay besides; 0 when that is all
    double paid = 0;     // now
    double unpaid = 0;   // afterwards
    double rounding = 0; // what settles the rest, as in Payment
    bool operator==(const HandOverAmounts&) const = default;
};
HandOverAmounts handOverAmounts(const AppStore& shop, const Job& job, const HandOverTerms& terms);

// Takes the payment and gives the device back, by post where the job came that way: all of it or nothing.
void handOver(AppStore& shop, const QString& jobId, const HandOverTerms& terms, const QString& tracking);
