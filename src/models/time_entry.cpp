#include "models/time_entry.h"

#include "models/fields.h"

template <class V> void TimeEntry::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("person", person);
    v("start", start);
    v("end", end, writtenWhenSet);
    v("note", note);
    v("edited", edited, writtenWhenSet);
}
QUELMO_FIELDS(TimeEntry)
