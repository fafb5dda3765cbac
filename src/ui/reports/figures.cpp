#include "ui/reports/figures.h"
#include "l10n/l10n.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"

#include <cmath>

Element headline(const HeadlineParts& parts) {
    return panel(row({iconBadge(parts.icon, parts.color, 38),
                      column({text(parts.label).font(11.5).color(theme::secondary),
                              text(parts.value).font(18, theme::extrabold, -0.3).shrinking()})
                          .gap(3)
                          .grow()}),
                 16);
}

// --- Tables ---

namespace {

constexpr double size = 13.5, headSize = 11.5;
constexpr int between = 10; // figures that stand beside each other

int weightOf(FigureRow::Kind kind) {
    return kind == FigureRow::sum    ? theme::extrabold
           : kind == FigureRow::head ? theme::semibold
                                     : theme::regular;
}
double sizeOf(FigureRow::Kind kind) { return kind == FigureRow::head ? headSize : size; }

// Every column has its share, or what its widest figure needs, as long as the names keep a third.
std::vector<int> widthsOf(const FigureTable& table, int width) {
    size_t columns = 0;
    for (const FigureRow& row : table.rows) columns = std::max(columns, size_t(row.cells.size()));
    int shares = 0;
    for (size_t i = 0; i < columns; ++i) shares += table.shares[i];
    std::vector<int> widths(columns);
    int taken = 0, names = 0;
    for (const FigureRow& row : table.rows)
        names = std::max(names, widthOf(row.cells[0], sizeOf(row.kind), weightOf(row.kind)));
    for (size_t i = 1; i < columns; ++i) {
        widths[i] = width * table.shares[i] / shares;
        for (const FigureRow& row : table.rows)
            if (qsizetype(i) < row.cells.size())
                widths[i] = std::max(widths[i], between + widthOf(row.cells[qsizetype(i)], sizeOf(row.kind),
                                                                  weightOf(row.kind)));
        taken += widths[i];
    }
    const int most = width - std::min(names, width / 3);
    if (taken > most)
        for (int& one : widths) one = one * most / taken;
    return widths;
}

Element rowOf(const FigureRow& row, const std::vector<int>& widths) {
    const int weight = weightOf(row.kind);
    const QRgb color = row.kind == FigureRow::head ? theme::secondary : theme::white;
    const auto cell = [&](qsizetype i) {
        return text(row.cells[i]).font(sizeOf(row.kind), weight).color(color);
    };
    Elements cells{cell(0).cut().grow()};
    for (qsizetype i = 1; i < row.cells.size(); ++i)
        cells.push_back(
            padded({between, 0, 0, 0}, cell(i).align(Qt::AlignRight).shrinking()).width(widths[size_t(i)]));
    return ::row(std::move(cells)).gap(0).minHeight(theme::scaled(26));
}

} // namespace

Element figureTable(FigureTable table) {
    return byWidth([table = std::move(table)](int width) {
        const auto widths = widthsOf(table, width);
        return column(each(table.rows, [&](const FigureRow& row) { return rowOf(row, widths); }));
    });
}

// --- Bars ---

namespace {

struct Bar {
    double share;
    QRgb color;
    bool operator==(const Bar&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        paintLook(painter, QRectF(in.topLeft(), QSizeF(in.width() * share, in.height())),
                  {.fill = theme::at(0.8, color), .radius = 4});
    }
};

} // namespace

Element barList(const QList<BarRow>& rows, const std::function<QString(double)>& format, QRgb color) {
    constexpr qsizetype most = 12;
    const QList<BarRow> shown = rows.first(std::min(most, rows.size()));
    double largest = 0;
    for (const BarRow& row : shown) largest = std::max(largest, std::abs(row.value));

    Elements lines = each(shown, [&](const BarRow& one) {
        Elements words{text(one.label).font(13).cut()};
        if (!one.note.isEmpty()) words.push_back(text(one.note).font(11).color(theme::secondary).cut());
        const double share = largest > 0 ? std::abs(one.value) / largest : 0;
        return row({column(std::move(words)).grow(4),
                    drawing(Bar{std::clamp(share, 0.02, 1.0), one.value < 0 ? theme::error : color})
                        .height(12)
                        .grow(4),
                    text(format(one.value)).font(13, theme::bold).align(Qt::AlignRight).shrinking().grow(3)})
            .gap(8);
    });
    if (rows.size() > most)
        lines.push_back(
            text(tr("and {n} more", {{"n", rows.size() - most}})).font(12).color(theme::secondary));
    return column(std::move(lines)).gap(10).padding(0, 5);
}
