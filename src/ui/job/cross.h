#pragma once

#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

// The faint cross at the end of a row, which takes the row away. A double click takes one row, not the next
// too.
inline constexpr int crossWidth = 24;
template <class F> Press cross(const QString& tip, F remove) {
    return press(row({icon("close", 17, theme::at(0.4, theme::white))}).along(Along::end))
        .look({.radius = 12})
        .size(crossWidth, 24)
        .room(10)
        .tip(tip)
        .onTap(std::move(remove))
        .onDoubleTap([] {});
}
