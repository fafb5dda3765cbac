#pragma once

#include <QStringList>

// The one CSV format of the program: what the shop's spreadsheet program opens with a double click.
QString toCsv(const QList<QStringList>& rows);

// Without grouping, with the shop's decimal mark.
QString csvNum(double value, int decimals = 2);

// Spreadsheet programs run what begins like a formula, so toCsv puts an apostrophe before it.
bool looksLikeFormula(const QString& cell);
