/*
 * Draws one side of a board and finds what lies under a pointer. paint and at both take scale and
 * position from placedIn, with the same margin of 4; if the two margins differed, clicks would
 * miss what is drawn.
 */
#include "ui/bench/board_picture.h"
#include "ui/kit/look.h"

#include <cmath>

// Fits outline and parts together, since a part can stick out over the edge. The steps work on a
// point from the last to the first: the board's middle moves to zero, is scaled, then goes to the
// middle of the rectangle. A board of 100 by 50 in 400 by 300 gets min(4, 6) = 4. The negative
// scale mirrors the lower side left to right.
QTransform BoardPicture::placedIn(const QRectF& in) const {
    QRectF all = QPolygonF(board->outline).boundingRect();
    for (const BoardPart& one : board->parts) all |= one.area;
    if (all.isEmpty()) return {};
    const double scale = std::min(in.width() / all.width(), in.height() / all.height());
    QTransform place;
    place.translate(in.center().x(), in.center().y());
    place.scale(side == BoardSide::bottom ? -scale : scale, scale);
    place.translate(-all.center().x(), -all.center().y());
    return place;
}

void BoardPicture::paint(QPainter& painter, const QRectF& in) const {
    const QTransform place = placedIn(in.adjusted(4, 4, -4, -4));
    // m11 is negative on the lower side, hence the absolute value. At a scale of 4 a pin gets 0.45
    // * 4 = 1.8.
    const double scale = std::fabs(place.m11()), pinSize = std::clamp(0.45 * scale, 1.5, 6.0);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(theme::color(0xFF2E6B57), 1.5));
    painter.setBrush(theme::color(0xFF0D211B));
    painter.drawPolygon(place.map(QPolygonF(board->outline)));

    for (const BoardPart& one : board->parts) {
        if (one.side != side) continue;
        const QRectF area = place.mapRect(one.area);
        const bool chosen = one.name == part;
        paintLook(painter, area,
                  {.fill = chosen ? 0xFF2B2E5C : 0xFF1C1F22,
                   .border = chosen ? theme::lavender : 0xFF565D64,
                   .radius = std::min(3.0, area.height() / 4)});
        painter.setFont(
            theme::font(std::clamp(0.3 * std::min(area.width(), area.height()), 7.0, 14.0), theme::semibold));
        painter.setPen(theme::color(chosen ? theme::white : theme::secondary));
        painter.drawText(area, Qt::AlignCenter, one.name);
    }
    // A second pass, so that pins lie above the bodies of the parts.
    for (const BoardPart& one : board->parts) {
        for (const BoardPin& pad : one.pins) {
            // Without the check for an empty net, pins that have no net would light up while
            // nothing is chosen.
            const bool lit = !net.isEmpty() && pad.net == net;
            if (one.side != side && !lit) continue;
            const bool chosen = lit && one.name == part && pad.name == pin;
            const double size = pinSize * (chosen ? 1.7 : lit ? 1.4 : 1);
            painter.setPen(chosen ? QPen(Qt::white, 1.5) : QPen(Qt::NoPen));
            // What lies on the other side shines through.
            const double opacity = one.side == side ? 1 : 0.4;
            painter.setBrush(theme::color(lit ? theme::at(opacity, theme::notice) : 0xFF8D969E));
            painter.drawEllipse(place.map(pad.at), size, size);
        }
    }
}

// Takes the nearest pin less than 12 pixels away, and looks for a part's area only when there is
// none, as pins can lie within their part. The pointers returned lead into the board and hold only
// as long as it does.
BoardHit BoardPicture::at(QPointF point, QSizeF area) const {
    const QTransform place = placedIn(QRectF({0, 0}, area).adjusted(4, 4, -4, -4));
    BoardHit hit;
    double nearest = 12; // pixels
    for (const BoardPart& one : board->parts) {
        if (one.side != side) continue;
        for (const BoardPin& pad : one.pins) {
            const QPointF away = place.map(pad.at) - point;
            const double distance = std::hypot(away.x(), away.y());
            if (distance < nearest) nearest = distance, hit = {&one, &pad};
        }
    }
    if (hit.pin) return hit;
    // Where areas overlap the last part wins, which is also the one painted on top.
    for (const BoardPart& one : board->parts)
        if (one.side == side && place.mapRect(one.area).contains(point)) hit.part = &one;
    return hit;
}
