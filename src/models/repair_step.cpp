#include "models/repair_step.h"

#include "models/fields.h"

template <class V> void RepairStep::fields(V& v) {
    v("label", label);
    v("done", done);
}
QUELMO_FIELDS(RepairStep)
