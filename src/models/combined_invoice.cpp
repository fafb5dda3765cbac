#include "models/combined_invoice.h"

#include "models/fields.h"

template <class V> void CombinedInvoice::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("number", number);
    v("customerId", customerId);
    v("jobIds", jobIds);
    v("date", date);
    v("dueDays", dueDays);
}
QUELMO_FIELDS(CombinedInvoice)
