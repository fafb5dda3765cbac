#include "ui/kit/glass.h"
#include "ui/kit/look.h"
#include "util/memory.h"

#include <QPainter>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <vector>

namespace {

// Round, strongest at its centre. Places run from -1 at the left or top to 1 at the right or bottom; the
// radius is a multiple of the shorter side.
struct Glow {
    double x, y, radius;
    QRgb color;
};
constexpr Glow glows[] = {{0.9, -1.1, 1.2, 0x33494FDF}, {-1.0, 0.7, 1.0, 0x1200A87E}};

using Color = Glass::Color;

Color colorAt(double x, double y, QSize size) {
    Color color{float(qRed(theme::page)), float(qGreen(theme::page)), float(qBlue(theme::page))};
    for (const Glow& glow : glows) {
        const double away =
            std::hypot(x - (glow.x + 1) / 2 * size.width(), y - (glow.y + 1) / 2 * size.height());
        const double rest = 1 - away / (glow.radius * std::min(size.width(), size.height()));
        const float share = float(std::max(0.0, rest) * qAlpha(glow.color) / 255);
        const Color light{float(qRed(glow.color)), float(qGreen(glow.color)), float(qBlue(glow.color))};
        for (size_t i = 0; i < 3; ++i) color[i] += (light[i] - color[i]) * share;
    }
    return color;
}

constexpr int cell = 16, one = 1 << 16;

// Fine grain in place of the steps that so slow a change of colour would show.
constexpr int grain[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};

// One line of a cell, four pixels at a time.
void paintLine(QRgb* line, const Color& left, const Color& right, int y) {
    using Four = int __attribute__((vector_size(16)));
    constexpr Four places{0, 1, 2, 3};
    const int* extra = grain[y % 4];
    Four now[3], step[3];
    for (size_t c = 0; c < 3; ++c) {
        const int each = int((right[c] - left[c]) * one / cell);
        now[c] =
            int(left[c] * one) + each * places + Four{extra[0], extra[1], extra[2], extra[3]} * (one / 16);
        step[c] = Four{} + 4 * each;
    }
    for (int x = 0; x < cell; x += 4) {
        const Four four = int(0xFF000000) | now[0] >> 16 << 16 | now[1] >> 16 << 8 | now[2] >> 16;
        std::memcpy(line + x, &four, sizeof four);
        for (size_t c = 0; c < 3; ++c) now[c] += step[c];
    }
}

Color between(const Color& a, const Color& b, float share) {
    return {a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share, a[2] + (b[2] - a[2]) * share};
}

} // namespace

void Glass::fit(QSize pixels) {
    if (size == pixels) return;
    size = pixels, whole = QImage();
    columns = size.width() / cell + 2;
    const int rows = size.height() / cell + 2;
    corners.clear();
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) corners.push_back(colorAt(x * cell, y * cell, size));
}

void Glass::reckon(const QRect& part, QRgb* into, qsizetype lineLength) const {
    for (int y = part.top(); y <= part.bottom(); ++y, into += lineLength) {
        const Color *above = &corners[size_t(y / cell * columns)], *below = above + columns;
        const float down = float(y % cell) / cell;
        for (int x = part.left() / cell * cell; x <= part.right(); x += cell) {
            const int i = x / cell;
            QRgb line[cell];
            paintLine(line, between(above[i], below[i], down), between(above[i + 1], below[i + 1], down), y);
            const int from = std::max(x, part.left()), to = std::min(x + cell, part.right() + 1);
            std::copy(line + (from - x), line + (to - x), into + (from - part.left()));
        }
    }
}

void Glass::keep(QSize window, double density) {
    fit(window * density);
    if (!whole.isNull() || size.isEmpty()) return;
    whole = QImage(size, QImage::Format_RGB32);
    useLargePages(whole.bits(), size_t(whole.sizeInBytes()));
    reckon(whole.rect(), reinterpret_cast<QRgb*>(whole.bits()), whole.bytesPerLine() / 4);
}

void Glass::paint(QPainter& painter, const QRect& part, QSize window) {
    fit(window * painter.deviceTransform().m11());
    paintPixels(painter, part, [&](const QRect& wanted) {
        if (!whole.isNull())
            return QImage(whole.constScanLine(wanted.y()) + 4 * wanted.x(), wanted.width(), wanted.height(),
                          whole.bytesPerLine(), QImage::Format_RGB32);
        band.resize(std::max(band.size(), size_t(wanted.width()) * size_t(wanted.height())));
        reckon(wanted, band.data(), wanted.width());
        return QImage(reinterpret_cast<const uchar*>(band.data()), wanted.width(), wanted.height(),
                      4 * wanted.width(), QImage::Format_RGB32);
    });
}
