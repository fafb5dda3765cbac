#include "models/payment.h"

#include "models/fields.h"

template <class V> void Payment::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("at", at);
    v("amount", amount);
    v("method", method);
    v("note", note);
    v("rounding", rounding, writtenWhenSet);
    v("points", points, writtenWhenSet);
}
QUELMO_FIELDS(Payment)
