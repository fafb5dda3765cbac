#include "models/purchase.h"

#include "models/fields.h"

Totals Purchase::local() const {
    const Totals t = totals();
    const double worth = rate > 0 ? rate : 1;
    return {t.net * worth, t.tax * worth, t.gross * worth, t.rate, t.includesTax};
}

template <class V> void Purchase::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("date", date);
    v("supplier", supplier);
    v("reference", reference);
    v("category", category, otherwise(ExpenseCategory::other));
    v("lines", lines);
    v("currency", currency);
    v("rate", rate);
    v("taxRate", taxRate);
    v("amountsIncludeTax", amountsIncludeTax);
    v("method", method);
    v("photo", photo);
    v("notes", notes);
    v("by", by);
    v("createdAt", createdAt);
}
QUELMO_FIELDS(Purchase)
