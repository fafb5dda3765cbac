#pragma once

#include "ui/kit/theme.h"

// Every text and icon is laid out at one size and painted at a share of it. Each size of its own would cost
// Qt a look through all fonts of the system before the first frame. So 11.5 and 12.5 look different too,
// though Qt rounds sizes to whole pixels, and lines break at the same words on every display.
constexpr int drawnSize = 32;

inline QFont drawnFont(int weight = theme::regular) {
    QFont font = theme::font(1, weight);
    font.setPixelSize(drawnSize);
    return font;
}
// What a text of this size is of the drawn one.
inline double drawnShare(double size) { return size * theme::textScale() / drawnSize; }
