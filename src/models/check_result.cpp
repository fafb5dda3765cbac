#include "models/check_result.h"

#include "models/fields.h"
#include "models/new_id.h"

template <class V> void CheckResult::fields(V& v) {
    v("key", key);
    if constexpr (V::reading)
        if (key.isEmpty()) key = "c." + newId();
    v("category", category);
    v("label", label);
    v("status", status);
    v("detail", detail);
    v("weight", weight);
    v("automated", automated);
}
QUELMO_FIELDS(CheckResult)
