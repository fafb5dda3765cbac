#pragma once

#include "models/enum_texts.h"
#include "models/line_item.h"
#include "models/new_id.h"
#include "models/totals.h"
#include "util/time.h"

#include <QList>
#include <QMap>
#include <QSet>
#include <optional>

// How the money of a credit note was settled.
enum class Settlement : quint8 { none, refund, credit };
constexpr auto textsOf(Settlement) {
    return std::array{EnumText{"none"}, EnumText{"refund"}, EnumText{"credit"}};
}

struct CreditLine {
    QString description;
    double qty = 0;
    double unitPrice = 0;
    bool isPart = false;
    std::optional<QString> itemId;
    double unitCost = 0;
    std::optional<int> source; // place of the credited line in its document; none for goodwill
    bool restock = false;      // the quantity goes back into stock

    template <class V> void fields(V& v);
};

// A credit against a counter sale or a job's invoice, kept in the record that it credits.
struct CreditNote {
    QString id = newId();
    QString number;
    Time date = Time::now();
    QString by;
    QString originalNumber; // of the credited document, like the date
    std::optional<Time> originalDate;
    QList<CreditLine> lines;
    double taxRate = 0;
    bool pricesIncludeTax = true;
    QString reason;
    Settlement settlement = Settlement::none;
    QString refundMethod;
    double refundAmount = 0;
    double refundRounding = 0; // due, but not paid out because of cash rounding
    double movedToCredit = 0;  // kept as the customer's credit
    bool storno = false;       // numbered in the invoice series

    double lineSum() const { return sumOf(lines); }
    Totals totals() const { return Totals::of(pricesIncludeTax, lineSum(), taxRate); }
    double deducted() const;            // from what was owed: neither refunded nor kept as credit
    double creditedQty(int line) const; // of a line of the credited document
    double restockedQty(int line) const;

    template <class V> void fields(V& v);
};

// What is to be credited; never stored.
struct CreditRequest {
    QMap<int, double> lines; // chosen places with their quantities; empty for a credit by amount
    QSet<int> restock;       // places whose quantity goes back into stock
    double amount = 0;       // credited as a goodwill line
    QString reason;
    Settlement settlement = Settlement::none;
    QString refundMethod; // empty: as the customer paid
};
