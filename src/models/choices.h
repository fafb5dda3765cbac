#pragma once

#include "l10n/l10n.h"
#include "models/enum_texts.h"

#include <QSizeF>

// What the settings let a shop choose from.

enum class ReceiptFormat { roll80, roll58, a4 };
constexpr auto textsOf(ReceiptFormat) {
    return std::array{EnumText{"roll80", trLater("80 mm receipt printer")},
                      EnumText{"roll58", trLater("58 mm receipt printer")},
                      EnumText{"a4", trLater("A4 / Letter")}};
}

// Labels are shown as they stand, in every language.
enum class LabelSize { brother62x29, dymo89x36, small57x32, zebra4x2 };
constexpr auto textsOf(LabelSize) {
    return std::array{EnumText{"brother62x29", "62 × 29 mm (Brother DK-11209)"},
                      EnumText{"dymo89x36", "89 × 36 mm (Dymo 99012)"}, EnumText{"small57x32", "57 × 32 mm"},
                      EnumText{"zebra4x2", "4 × 2 in (102 × 51 mm)"}};
}
inline QSizeF millimetresOf(LabelSize size) {
    constexpr double widths[]{62, 89, 57, 102}, heights[]{29, 36, 32, 51};
    return {widths[size_t(size)], heights[size_t(size)]};
}

enum class AutoBackup { off, daily, weekly };
constexpr auto textsOf(AutoBackup) {
    return std::array{EnumText{"off"}, EnumText{"daily"}, EnumText{"weekly"}};
}

// What the shop writes to customers about. The names are the keys of the shop's own message texts.
enum class MessageKind { received, quote, ready, reminder, delay, collect, review, custom };
constexpr auto textsOf(MessageKind) {
    return std::array{
        EnumText{"received", trLater("Device received")}, EnumText{"quote", trLater("Quote to approve")},
        EnumText{"ready", trLater("Ready to collect")},   EnumText{"reminder", trLater("Payment reminder")},
        EnumText{"delay", trLater("Repair delayed")},     EnumText{"collect", trLater("Collection reminder")},
        EnumText{"review", trLater("Ask for a review")},  EnumText{"custom", trLater("Other message")}};
}
