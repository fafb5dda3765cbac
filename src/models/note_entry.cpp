#include "models/note_entry.h"

#include "models/fields.h"

template <class V> void NoteEntry::fields(V& v) {
    v("at", at);
    v("author", author);
    v("text", text);
    v("internal", internal);
    v("system", system);
}
QUELMO_FIELDS(NoteEntry)
