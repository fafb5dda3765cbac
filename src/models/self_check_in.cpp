#include "models/self_check_in.h"

#include "models/fields.h"

template <class V> void SelfCheckIn::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("at", at);
    v("name", name);
    v("phone", phone);
    v("email", email);
    v("type", type);
    v("brand", brand);
    v("model", model);
    v("problem", problem);
    v("jobId", jobId, writtenWhenSet);
    v("dismissed", dismissed, writtenWhenSet);
}
QUELMO_FIELDS(SelfCheckIn)
