#pragma once

#include "data/exchange/table.h"

// Reads the lists of other programs. For work in the background; throws ShopFormatError for what it can't
// read.

// The kind of file is told by its first bytes, else by the name's ending.
Table readTable(const QString& fileName, const QByteArray& bytes);

// Text with commas, semicolons or tabs between the cells.
Table parseCsv(const QString& text);

// The workbook's first sheet.
Table readXlsx(const QByteArray& bytes);
