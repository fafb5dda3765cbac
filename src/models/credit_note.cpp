#include "models/credit_note.h"

#include "models/fields.h"

template <class V> void CreditLine::fields(V& v) {
    v("description", description);
    v("qty", qty);
    v("unitPrice", unitPrice);
    v("isPart", isPart);
    v("itemId", itemId, writtenWhenSet);
    v("unitCost", unitCost, writtenWhenSet);
    v("source", source, writtenWhenSet);
    v("restock", restock, writtenWhenSet);
}
QUELMO_FIELDS(CreditLine)

double CreditNote::deducted() const {
    const double rest = totals().gross - refundAmount - refundRounding - movedToCredit;
    return rest < 0.015 ? 0 : rest; // a cent may be left of rounding
}

double CreditNote::creditedQty(int line) const {
    double qty = 0;
    for (const CreditLine& credited : lines)
        if (credited.source == line) qty += credited.qty;
    return qty;
}

double CreditNote::restockedQty(int line) const {
    double qty = 0;
    for (const CreditLine& credited : lines)
        if (credited.source == line && credited.restock) qty += credited.qty;
    return qty;
}

template <class V> void CreditNote::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("date", date);
    v("by", by);
    v("originalNumber", originalNumber);
    v("originalDate", originalDate);
    v("lines", lines);
    v("taxRate", taxRate);
    v("pricesIncludeTax", pricesIncludeTax);
    v("reason", reason);
    v("settlement", settlement);
    v("refundMethod", refundMethod);
    v("refundAmount", refundAmount);
    v("refundRounding", refundRounding, writtenWhenSet);
    v("movedToCredit", movedToCredit, writtenWhenSet);
    v("storno", storno, writtenWhenSet);
}
QUELMO_FIELDS(CreditNote)
