#include "models/totals.h"

Totals Totals::of(bool includesTax, double amount, double rate) {
    if (!includesTax) {
        const double tax = amount * rate / 100;
        return {amount, tax, amount + tax, rate, false};
    }
    const double net = rate <= -100 ? amount : amount / (1 + rate / 100);
    return {net, amount - net, amount, rate, true};
}
