#pragma once

#include "ui/kit/theme.h"
#include "ui/kit/view.h"

// A few values as bars around a zero line. One is chosen, the last to begin with: its name and value stand
// above. A press, or the arrows and Space, choose another.
struct BarChartData {
    struct One {
        QString label; // below the bar
        QString name;  // in full
        double value = 0;
    };
    std::vector<One> bars;
    std::function<QString(double)> format;
    QRgb color = theme::lavender; // of what isn't negative
    int height = 170;
};
Placed barChart(const BarChartData& data);
