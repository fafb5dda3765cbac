#pragma once

#include <QSet>
#include <QStringList>
#include <utility>

// What an imported file holds: trimmed texts, row by row. Rows may have different lengths, and each has at
// least one cell that isn't empty.
struct Table {
    QList<QStringList> rows;
    // Number cells with three digits after the point. In what people write, 1.234 may be a thousand.
    QSet<std::pair<qsizetype, qsizetype>> thousandths;

    // The cell as parseAmount is to read it; empty where the row is shorter.
    QString amount(qsizetype row, qsizetype column) const;
};

// A table in the making. Files come from strangers and may be endless: it throws ShopFormatError, before the
// memory is used up.
class TableInMaking {
public:
    void put(qsizetype column, QString text, bool thousandths = false);
    void add(QString text) { put(row.size(), std::move(text)); }
    void endRow();
    Table take() { return std::move(table); }

private:
    Table table;
    QStringList row;
    qint64 cells = 0, characters = 0;
};

// Also without the mark that begins some files.
QString trimmedCell(QStringView text);

constexpr qint64 largestTableFile = 200LL * 1024 * 1024;
[[noreturn]] void refuseLargeTable();
