#include "models/credited_invoice.h"

#include "models/fields.h"

template <class V> void CreditedInvoice::fields(V& v) {
    v("number", number);
    v("date", date);
    v("creditNoteId", creditNoteId);
}
QUELMO_FIELDS(CreditedInvoice)
