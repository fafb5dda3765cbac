#pragma once

#include "models/enum_texts.h"
#include "models/new_id.h"
#include "util/time.h"

enum class ReadingKind : quint8 { diode, voltage, resistance, capacitance, acVoltage };
constexpr auto textsOf(ReadingKind) {
    return std::array{EnumText{"diode", trLater("Diode")}, EnumText{"voltage", trLater("Voltage")},
                      EnumText{"resistance", trLater("Resistance")},
                      EnumText{"capacitance", trLater("Capacitance")},
                      EnumText{"acVoltage", trLater("AC voltage")}};
}
QString unitOf(ReadingKind kind);

// A measurement on a circuit board.
struct BoardReading {
    QString id = newId();
    QString net;
    QString part; // such as U2
    QString pin;
    ReadingKind kind = ReadingKind::diode;
    QString value; // without unit
    QString expected;
    QString note;
    QString by;
    bool goodBoard = false; // a reference value
    Time at = Time::now();

    QString where() const;   // U2.5 · VCC_MAIN
    QString display() const; // 512 mV

    template <class V> void fields(V& v);
};
