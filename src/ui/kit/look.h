#pragma once

#include "ui/kit/theme.h"

#include <QRectF>

class QImage;
class QPainter;

// A painted surface: a fill, perhaps running to another colour below, and a border.
struct Look {
    QRgb fill = 0, fillTo = 0; // fillTo 0: one colour
    QRgb border = 0;
    double radius = 0, borderWidth = 1;
    bool operator==(const Look&) const = default;
};
void paintLook(QPainter& painter, const QRectF& rect, const Look& look);

// The shadow that lies around a panel, never under it: panels are translucent.
void paintShadow(QPainter& painter, const QRect& panel, double radius);

// The part of a picture whose pixels are those of the display; it lies at the painter's origin.
void paintPicture(QPainter& painter, const QRect& part, const QImage& picture);
