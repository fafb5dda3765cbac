#pragma once

#include "ui/kit/theme.h"

#include <QMargins>
#include <QRectF>
#include <functional>

class QImage;
class QPainter;

// A painted surface: a fill, perhaps running to another colour below, and a border.
struct Look {
    QRgb fill = 0, fillTo = 0; // fillTo 0: one colour
    QRgb border = 0;
    double radius = 0, borderWidth = 1;
    bool operator==(const Look&) const = default;
};
// A colour between two.
QRgb mix(QRgb a, QRgb b, double share);

void paintLook(QPainter& painter, const QRectF& rect, const Look& look);

// The shadow that lies around a panel, never under it: panels are translucent.
void paintShadow(QPainter& painter, const QRect& panel, double radius);
constexpr QMargins shadowMargins{52, 24, 52, 80}; // beyond that it can't be seen

// Paints what is given pixel by pixel, as the display has them, counted from the painter's origin.
void paintPixels(QPainter& painter, const QRect& part, const std::function<QImage(const QRect&)>& pixels);
