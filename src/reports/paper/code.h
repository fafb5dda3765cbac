#pragma once

#include "reports/paper/block.h"

#include <QString>

namespace paper {

// A code that can't hold the data is none at all: Code 128 has no bars for letters outside ASCII.

enum class Correction { low, medium };
BlockPtr qrCode(const QString& data, double side, Correction correction);

struct BarcodeStyle {
    // 0 takes the width that is offered.
    double width = 0;
    double barHeight = 0;
    // The code in figures below the bars; 0 prints none.
    double textSize = 0;
};
BlockPtr code128(const QString& data, const BarcodeStyle& style);
// An EAN-13 code where the data is one, else Code 128.
BlockPtr articleCode(const QString& data, const BarcodeStyle& style);

} // namespace paper
