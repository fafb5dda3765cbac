/*
 * Lays out the head, the rows and the sum of a table by the same rules, so that their cells stand
 * below one another: line() takes width and alignment from the column, and the font from the
 * caller's `dress`, which elements don't go through.
 */
#include "ui/kit/columns.h"
#include "ui/kit/text.h"

template <class T> static Element inColumn(const Columns::One& column, T element) {
    return column.width ? element.width(column.width) : element.grow();
}

static Line line(const std::vector<Columns::One>& columns, const std::vector<Columns::Cell>& cells,
                 const std::function<void(Text&)>& dress) {
    Elements all;
    // There may be fewer cells than columns but never more, as each cell looks up its column by
    // index.
    for (size_t i = 0; i < cells.size(); ++i) {
        if (cells[i].element) {
            all.push_back(inColumn(columns[i], column({cells[i].element})));
            continue;
        }
        Text words = text(cells[i].words).cut();
        if (columns[i].width) words.align(Qt::AlignRight);
        dress(words);
        all.push_back(inColumn(columns[i], words));
    }
    return row(std::move(all));
}

Line Columns::head() const {
    std::vector<Cell> titles;
    for (const One& one : all) titles.push_back(one.title);
    return line(all, titles, [](Text& words) { words.font(12, theme::semibold).color(theme::secondary); });
}
Line Columns::row(std::vector<Cell> cells) const {
    return line(all, cells, [](Text&) {});
}
Line Columns::sum(std::vector<Cell> cells) const {
    return line(all, cells, [](Text& words) { words.weight(theme::bold); });
}
