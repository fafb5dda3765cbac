#pragma once

#include "ui/kit/layout.h"

#include <concepts>

// The columns of a table. One with a width holds numbers, at its right edge; the others share the rest.
//     const Columns columns{{tr("Name")}, {tr("Stock"), 80}, {tr("Price"), 120}};
//     columns.head(), columns.row({item.name, fmtNum(item.stock), fmtMoney(item.price)})
class Columns {
public:
    struct One {
        QString title;
        int width = 0;
    };
    // Words, or an element that is as wide as the column.
    struct Cell {
        Cell(const char* words)
            : words(QString::fromUtf8(words)) {}
        Cell(const QString& words)
            : words(words) {}
        template <std::derived_from<Element> E>
        Cell(E element)
            : element(std::move(element)) {}
        QString words = {};
        Element element = {};
    };

    Columns(std::initializer_list<One> all)
        : all(all) {}
    Line head() const;
    Line row(std::vector<Cell> cells) const; // in the order of the columns
    Line sum(std::vector<Cell> cells) const; // the last row

private:
    std::vector<One> all;
};
