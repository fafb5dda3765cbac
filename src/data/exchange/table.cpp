#include "data/exchange/table.h"

#include "data/errors.h"
#include "l10n/l10n.h"

#include <algorithm>

static constexpr qint64 mostCells = 10'000'000, mostCharacters = 300'000'000;

void refuseLargeTable() { throw ShopFormatError(tr("The file is too large to import.")); }

QString Table::amount(qsizetype row, qsizetype column) const {
    const QString text = rows[row].value(column);
    // A fourth digit says that the point is a decimal mark.
    return thousandths.contains({row, column}) ? text + "0" : text;
}

void TableInMaking::put(qsizetype column, QString text, bool thousandths) {
    const qsizetype missing = column + 1 - row.size();
    cells += std::max<qsizetype>(missing, 0);
    characters += text.size();
    if (cells > mostCells || characters > mostCharacters) refuseLargeTable();

    if (missing == 1)
        row << std::move(text);
    else {
        if (missing > 0) row.resize(column + 1);
        row[column] = std::move(text);
    }
    const std::pair place(table.rows.size(), column);
    if (thousandths)
        table.thousandths.insert(place);
    else if (missing <= 0)
        table.thousandths.remove(place);
}

void TableInMaking::endRow() {
    if (std::ranges::all_of(row, &QString::isEmpty)) {
        cells -= row.size();
        row.clear();
        return;
    }
    const qsizetype width = row.size();
    table.rows << std::exchange(row, {});
    row.reserve(width);
}

QString trimmedCell(QStringView text) {
    const auto blank = [](QChar c) { return c.isSpace() || c == QChar::ByteOrderMark; };
    while (!text.isEmpty() && blank(text.front())) text = text.sliced(1);
    while (!text.isEmpty() && blank(text.back())) text.chop(1);
    return text.toString();
}
