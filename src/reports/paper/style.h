#pragma once

#include <cmath>
#include <cstdint>

typedef struct _cairo cairo_t;

namespace paper {

struct Color {
    std::uint32_t rgb = 0;
};

// The colours of all documents.
constexpr Color black{0x000000}, ink{0x191C1F}, muted{0x505A63}, light{0x8D969E}, accent{0x494FDF},
    amber{0xB09000}, rule{0xE2E2E7}, panel{0xF4F4F4}, white{0xFFFFFF};
constexpr Color green{0x428619}, orange{0xEC7E00}, red{0xE23B4A}, paidGreen{0xE7F6EE};

void setColor(cairo_t* canvas, Color color);

// Rolls of receipts and labels pass a thermal printer: it knows no greys, and nothing finer than its dots.
enum class Printed { onSheet, onRoll };
constexpr double printerDot = 72.0 / 203;
// Where the dot at this place begins.
inline double onDot(double place) { return std::floor(place / printerDot + 1e-6) * printerDot; }

enum class Align { left, center, right };

struct TextStyle {
    Color color = ink;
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
