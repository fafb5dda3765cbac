#pragma once

#include "reports/paper/block.h"
#include "reports/paper/style.h"

#include <QString>

namespace paper {

// A code that can't hold the data is none at all: Code 128 has no bars for letters outside ASCII.

enum class Correction { low, medium };
// On rolls each module is a whole number of the printer's dots, so a code may be a little smaller than its
// side.
BlockPtr qrCode(const QString& data, double side, Correction correction, Printed printed = Printed::onSheet);

struct BarcodeStyle {
    // The bars and the blank beside them; 0 takes the width that is offered.
    double width = 0;
    double barHeight = 0;
};
BlockPtr code128(const QString& data, const BarcodeStyle& style);

// What a label printer can print of an article's code in this place: EAN-13 where the data is one, else Code
// 128; and a QR code where the bars would be too thin for scanners.
BlockPtr articleCode(const QString& data, double width, double height);

} // namespace paper
