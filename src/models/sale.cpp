#include "models/sale.h"

#include "models/fields.h"
#include "util/money.h"

double Sale::amountPaid() const { return roundToCents(totals().gross + rounding); }

double Sale::credited() const {
    double sum = 0;
    for (const CreditNote& note : creditNotes) sum += note.totals().gross;
    return sum;
}

bool Sale::fullyCredited() const { return voidedAt || totals().gross - credited() <= moneyTolerance; }

double Sale::creditableQty(int line) const {
    if (line < 0 || line >= lines.size()) return 0;
    double credited = 0;
    for (const CreditNote& note : creditNotes) credited += note.creditedQty(line);
    return lines[line].qty - credited;
}

template <class V> void Sale::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("at", at);
    v("lines", lines);
    v("method", method);
    v("customerId", customerId);
    v("seller", seller);
    v("taxRate", taxRate);
    v("pricesIncludeTax", pricesIncludeTax);
    v("tendered", tendered);
    v("rounding", rounding);
    v("voidedAt", voidedAt);
    v("voidReason", voidReason);
    v("formerNumber", formerNumber, writtenWhenSet);
    v("marginScheme", marginScheme, writtenWhenSet);
    v("marginTaxRate", marginTaxRate, writtenWhenSet);
    v("creditNotes", creditNotes, writtenWhenSet);
}
QUELMO_FIELDS(Sale)
