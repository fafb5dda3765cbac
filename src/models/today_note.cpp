#include "models/today_note.h"

#include "models/fields.h"

template <class V> void TodayNote::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("text", text);
    v("at", at);
    v("done", done);
    v("by", by);
}
QUELMO_FIELDS(TodayNote)
