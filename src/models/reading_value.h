#pragma once

#include <QString>

// Measurements are kept as text; diode values in millivolts, though meters and people often say volts.

QString plainNumber(double value); // at most nine significant digits, no exponent, no trailing zeros
QString storedDiode(double millivolts);
QString diodeMillivolts(const QString& typed); // 0,512 gives 512; what is no number in volts stays as it is
