#pragma once

#include <QColor>
#include <QFont>
#include <QString>

// The one look of the program: dark, over near-black glass with two soft glows.
namespace theme {

constexpr QRgb indigo = 0xFF494FDF, violet = 0xFF4F55F1, lavender = 0xFF8C90FF;
constexpr QRgb white = 0xFFFFFFFF, secondary = 0xB8FFFFFF, hint = 0x80FFFFFF, line = 0x1FFFFFFF;
constexpr QRgb surface = 0xFF16181A, raised = 0xFF1F2226, field = 0xFF0F1113, chosen = 0xFF26292D;
constexpr QRgb error = 0xFFFF6B76, danger = 0xFFD0313F, black = 0xFF000000, nothing = 0;
constexpr QRgb page = 0xFF0A0A0A;
constexpr QRgb good = 0xFF00A87E, warning = 0xFFEC7E00, notice = 0xFFE2C14A, gold = 0xFFB09000;
// Brighter, for signs and words on dark ground: what is good, what needs a look, what is late or gone.
constexpr QRgb mint = 0xFF3FD3A8, amber = 0xFFFFA94D, rose = 0xFFFF8A93;
constexpr QRgb paleMint = 0xFF7BE3C4, paleLavender = 0xFFC9CBFF;

// The same colour at so much opacity.
constexpr QRgb at(double opacity, QRgb color) {
    return (QRgb(opacity * 255 + 0.5) << 24) | (color & 0xFFFFFF);
}
// A translucent colour laid over another.
constexpr QRgb over(QRgb top, QRgb below) {
    const double t = (top >> 24) / 255.0, b = (below >> 24) / 255.0 * (1 - t), all = t + b;
    if (all <= 0) return 0;
    const auto part = [&](int shift) {
        return QRgb((((top >> shift) & 0xFF) * t + ((below >> shift) & 0xFF) * b) / all + 0.5) << shift;
    };
    return (QRgb(all * 255 + 0.5) << 24) | part(16) | part(8) | part(0);
}
inline QColor color(QRgb argb) { return QColor::fromRgba(argb); }

enum Weight { regular = 400, medium = 500, semibold = 600, bold = 700, extrabold = 800 };
QFont font(double size, int weight = regular, double letterSpacing = 0);
QFont icons(double size);

// Makes the program's fonts known; called once, before the first window.
void load();

// The settings' larger text, times the factor that the person set for the whole system.
double textScale();
inline int scaled(int size) { return int(size * textScale() + 0.5); } // of what has text in it
bool setTextScale(double scale); // that of the settings; true when it was another

// Milliseconds for a movement: none when the person asked the system for less of it.
int duration(int ms);
void setReducedMotion(bool reduced);

// What the person asked the system for holds for every window, also when it changes while they stand.
void followSystem();

} // namespace theme
