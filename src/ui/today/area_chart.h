#pragma once

#include <QList>
#include <QRectF>
#include <QString>
#include <optional>

class QPainter;

// Fourteen days as a soft line over its area, with an earlier time behind it. For drawing().
struct AreaChart {
    QList<double> values, earlier;
    QString topLabel;             // what the top line stands for
    std::optional<int> pointedAt; // a day, with what is said about it
    QString tip = {};

    bool operator==(const AreaChart&) const = default;
    void paint(QPainter& painter, const QRectF& in) const;

private:
    void paintTip(QPainter& painter, const QRectF& in, double x) const;
};

// The day at this place of a chart that is so wide.
std::optional<int> dayAt(double x, double width, int days);
