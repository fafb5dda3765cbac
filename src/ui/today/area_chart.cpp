#include "ui/today/area_chart.h"
#include "ui/kit/frame_label.h"
#include "ui/kit/look.h"
#include "ui/kit/text.h"

#include <QPainter>
#include <QPainterPath>
#include <cmath>

namespace {

constexpr double roomAbove = 18, roomBelow = 2; // for the label, and for half of the line

QList<QPointF> pointsOf(const QList<double>& values, double top, const QRectF& in) {
    const double height = in.height() - roomAbove - roomBelow, last = std::max<double>(1, values.size() - 1);
    QList<QPointF> points;
    for (qsizetype i = 0; i < values.size(); ++i) {
        const double share = std::max(0.0, values[i]) / top;
        points << QPointF(in.x() + double(i) * in.width() / last, in.y() + roomAbove + (1 - share) * height);
    }
    return points;
}

// It never swings beyond its points.
QPainterPath softLine(const QList<QPointF>& points) {
    QPainterPath path(points.first());
    for (qsizetype i = 1; i < points.size(); ++i) {
        const QPointF &from = points[i - 1], &to = points[i];
        const double middle = (from.x() + to.x()) / 2;
        path.cubicTo({middle, from.y()}, {middle, to.y()}, to);
    }
    return path;
}

void dot(QPainter& painter, QPointF at, double radius, QRgb color) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(theme::color(color));
    painter.drawEllipse(at, radius, radius);
}

} // namespace

void AreaChart::paint(QPainter& painter, const QRectF& in) const {
    if (values.isEmpty()) return;
    double top = 0;
    for (const double value : values + earlier) top = std::max(top, value);
    if (top <= 0) top = 1;

    painter.setPen(theme::color(0x12FFFFFF));
    const double height = in.height() - roomAbove - roomBelow;
    for (const double share : {0.0, 0.5}) {
        const double y = std::round(in.y() + roomAbove + share * height) + 0.5;
        painter.drawLine(QPointF(in.left(), y), QPointF(in.right(), y));
    }

    painter.setBrush(Qt::NoBrush);
    const bool hadEarlier = std::ranges::any_of(earlier, [](double value) { return value > 0; });
    if (hadEarlier && earlier.size() == values.size()) {
        constexpr double width = 1.4;
        QPen dashes(theme::color(0x66FFFFFF), width, Qt::CustomDashLine, Qt::FlatCap);
        dashes.setDashPattern({5 / width, 4 / width});
        painter.setPen(dashes);
        painter.drawPath(softLine(pointsOf(earlier, top, in)));
    }

    const QList<QPointF> points = pointsOf(values, top, in);
    const QPainterPath line = softLine(points);
    QPainterPath area = line;
    area.lineTo(points.last().x(), in.bottom());
    area.lineTo(points.first().x(), in.bottom());
    area.closeSubpath();
    QLinearGradient fade(in.topLeft(), in.bottomLeft());
    fade.setColorAt(0, theme::color(theme::at(0.35, theme::lavender)));
    fade.setColorAt(1, theme::color(theme::at(0, theme::lavender)));
    painter.fillPath(area, fade);
    painter.setPen(QPen(theme::color(theme::indigo), 2.2, Qt::SolidLine, Qt::RoundCap));
    painter.drawPath(line);
    dot(painter, points.last(), 4, theme::indigo);

    if (!topLabel.isEmpty())
        paintLine(painter, {in.x(), in.y() - 2, in.width(), roomAbove}, topLabel, 11.5, theme::secondary);
    if (!pointedAt || *pointedAt < 0 || *pointedAt >= points.size()) return;
    const QPointF at = points[*pointedAt];
    painter.setPen(theme::color(0x33FFFFFF));
    painter.drawLine(QPointF(at.x(), in.y() + roomAbove), QPointF(at.x(), in.bottom()));
    dot(painter, at, 5, theme::white);
    dot(painter, at, 3, theme::indigo);
    paintTip(painter, in, at.x());
}

void AreaChart::paintTip(QPainter& painter, const QRectF& in, double x) const {
    constexpr double side = 9;
    const double width = std::min(in.width(), widthOf(tip, 12) + 2 * side + 2), height = 24;
    const double left = std::clamp(x - width / 2, in.left(), in.right() - width);
    const QRectF place(left, in.y() - 4, width, height);
    paintLook(painter, place, {.fill = theme::raised, .border = theme::line, .radius = 8});
    paintLine(painter, place.adjusted(side, 0, -side + 2, 0), tip, 12, theme::white);
}

std::optional<int> dayAt(double x, double width, int days) {
    if (width <= 0 || days <= 0) return {};
    return std::clamp(int(std::lround(x / width * (days - 1))), 0, days - 1);
}
