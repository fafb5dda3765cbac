#pragma once

#include "models/enum_texts.h"

// What an amount comes to without and with tax. Never rounded: who stores an amount rounds it.
struct Totals {
    double net = 0;
    double tax = 0;
    double gross = 0;
    double rate = 0; // percent
    bool includesTax = true;

    static Totals of(bool includesTax, double amount, double rate);
};

enum class PayState : quint8 { none, unpaid, partial, paid };
constexpr auto textsOf(PayState) {
    return std::array{EnumText{"none", trLater("Not invoiced")}, EnumText{"unpaid", trLater("Unpaid")},
                      EnumText{"partial", trLater("Part paid")}, EnumText{"paid", trLater("Paid")}};
}
