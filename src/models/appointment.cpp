#include "models/appointment.h"

#include "models/fields.h"

template <class V> void Appointment::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("customerId", customerId);
    v("deviceId", deviceId, writtenWhenSet);
    v("at", at);
    v("minutes", minutes, strictType);
    v("reason", reason);
    v("jobId", jobId, writtenWhenSet);
    v("cancelled", cancelled, writtenWhenSet);
    v("remindedAt", remindedAt, writtenWhenSet);
    v("by", by, writtenWhenSet);
}
QUELMO_FIELDS(Appointment)
