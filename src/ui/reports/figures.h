#pragma once

#include "ui/kit/layout.h"
#include "ui/kit/text.h"

// What the reports page shows figures with.

// One of the page's headline figures; without a colour it is neither good nor bad.
struct HeadlineParts {
    QString icon, label, value;
    QRgb color = theme::secondary;
};
Element headline(const HeadlineParts& parts);

// Rows of figures below one another, each column at its right edge; the first says what they are about.
struct FigureRow {
    enum Kind { plain, head, sum };
    QStringList cells;
    Kind kind = plain;
};
struct FigureTable {
    QList<FigureRow> rows;
    std::vector<int> shares = {3, 2, 2, 2}; // of the width, where no figure needs more
};
Element figureTable(FigureTable table);

// Names and how much each has, as bars: the largest fills its part of the width.
struct BarRow {
    QString label;
    double value = 0;
    QString note;
};
Element barList(const QList<BarRow>& rows, const std::function<QString(double)>& format, QRgb color);
