#include "models/board_reading.h"

#include "models/fields.h"
#include "models/reading_value.h"

#include <QStringList>

QString unitOf(ReadingKind kind) {
    static const std::array units{"mV", "V", "Ω", "nF", "V"};
    return QString::fromUtf8(units[size_t(kind)]);
}

QString BoardReading::where() const {
    QStringList places;
    if (!part.isEmpty()) places << (pin.isEmpty() ? part : QString(part + "." + pin));
    places << net;
    return places.join(" · ");
}

QString BoardReading::display() const {
    if (value.isEmpty()) return {};
    return (kind == ReadingKind::diode ? diodeMillivolts(value) : value) + " " + unitOf(kind);
}

template <class V> void BoardReading::fields(V& v) {
    v("id", id, strictType);
    v("net", net);
    v("part", part);
    v("pin", pin);
    v("kind", kind);
    v("value", value);
    v("expected", expected);
    v("note", note);
    v("by", by);
    v("goodBoard", goodBoard, writtenWhenSet);
    v("at", at);
}
QUELMO_FIELDS(BoardReading)
