#include "util/money.h"

#include <cmath>

double roundToCents(double amount) {
    const double size = std::fabs(amount), cents = size * 100;
    if (!(cents < 0x1p52)) return amount;
    double rounded = std::round(cents);
    // The product may have been rounded up to a half that the amount itself doesn't reach.
    const double lost = std::fma(size, 100, -cents);
    if (rounded - cents == 0.5 && lost < 0) --rounded;
    return rounded == 0 ? 0 : std::copysign(rounded / 100, amount);
}

void addMoney(double& sum, double amount) {
    sum += amount;
    if (std::fabs(sum) < 1e-6) sum = 0;
}

double roundCash(double amount, double step) {
    if (!(step > 0)) return amount;
    return roundToCents(std::round(amount / step) * step);
}
