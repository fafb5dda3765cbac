#include "models/activity_entry.h"

#include "models/fields.h"

template <class V> void ActivityEntry::fields(V& v) {
    v("at", at);
    v("user", user);
    v("text", text);
}
QUELMO_FIELDS(ActivityEntry)
