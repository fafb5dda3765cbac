#pragma once

#include "models/credit_note.h"
#include "models/line_item.h"

// A counter sale.
struct Sale {
    QString id = newId();
    QString number; // begins with "T-" until the main computer gives the real one
    Time at = Time::now();
    QList<LineItem> lines;
    QString method;
    std::optional<QString> customerId;
    QString seller;
    double taxRate = 0;
    bool pricesIncludeTax = true;
    std::optional<double> tendered; // cash handed over
    // What cash rounding adds to the gross: negative when rounded down. On a Payment it is the other way
    // round.
    double rounding = 0;
    std::optional<Time> voidedAt; // only in older files
    QString voidReason;
    QString formerNumber;
    bool marginScheme = false; // second-hand goods
    // Percent, when a margin is taxed: that of the day it was sold. Without: the settings' own.
    std::optional<double> marginTaxRate;
    QList<CreditNote> creditNotes;

    double lineSum() const { return sumOf(lines); }
    Totals totals() const { return Totals::of(pricesIncludeTax, lineSum(), taxRate); }
    double amountPaid() const;
    double credited() const;
    bool fullyCredited() const;
    double creditableQty(int line) const; // negative when more was credited than sold

    template <class V> void fields(V& v);
};
