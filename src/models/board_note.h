#pragma once

#include "models/enum_texts.h"
#include "models/new_id.h"

enum class BoardSide : quint8 { top, bottom, both };
constexpr auto textsOf(BoardSide) {
    return std::array{EnumText{"top"}, EnumText{"bottom"}, EnumText{"both"}};
}

// A text on a rectangle of the board drawing, in the coordinates of the board file.
struct BoardNote {
    QString id = newId();
    double x = 0, y = 0, w = 0, h = 0;
    QString text;
    BoardSide side = BoardSide::top;

    template <class V> void fields(V& v);
};
