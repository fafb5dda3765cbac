#pragma once

#include <cstdint>

typedef struct _cairo cairo_t;

namespace paper {

struct Color {
    std::uint32_t rgb = 0;
};

void setColor(cairo_t* canvas, Color color);

enum class Align { left, center, right };

struct TextStyle {
    Color color;
    double size = 9;
    bool bold = false;
    double spacing = 0;
};

struct Sides {
    double left = 0, top = 0, right = 0, bottom = 0;

    static constexpr Sides all(double side) { return {side, side, side, side}; }
    static constexpr Sides even(double leftRight, double topBottom) {
        return {leftRight, topBottom, leftRight, topBottom};
    }
    double across() const { return left + right; }
    double down() const { return top + bottom; }
};

} // namespace paper
