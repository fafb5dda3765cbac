#include "models/board_note.h"

#include "models/fields.h"

template <class V> void BoardNote::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("x", x);
    v("y", y);
    v("w", w);
    v("h", h);
    v("text", text);
    v("side", side);
}
QUELMO_FIELDS(BoardNote)
