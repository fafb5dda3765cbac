#include "data/exchange/csv.h"

#include "models/format.h"

#include <QRegularExpression>

namespace {

bool commaIsDecimal() { return decimalMark(Fmt::settings().numberStyle) == ','; }

QString written(QString cell, QChar separator) {
    if (looksLikeFormula(cell)) cell.prepend('\'');
    const bool plain =
        !cell.contains(separator) && !cell.contains('"') && !cell.contains('\n') && !cell.contains('\r');
    return plain ? cell : "\"" + cell.replace("\"", "\"\"") + "\"";
}

} // namespace

bool looksLikeFormula(const QString& cell) {
    static const QRegularExpression number(QRegularExpression::anchoredPattern("[+-][0-9 .,()]*"));
    if (cell.isEmpty()) return false;
    const QChar first = cell[0];
    if (first == '+' || first == '-') return !number.match(cell).hasMatch();
    return first == '=' || first == '@' || first == '\t' || first == '\r';
}

QString toCsv(const QList<QStringList>& rows) {
    const QChar separator = commaIsDecimal() ? ';' : ',';
    QStringList lines;
    for (const QStringList& row : rows) {
        QStringList cells;
        for (const QString& cell : row) cells << written(cell, separator);
        lines << cells.join(separator);
    }
    return QChar(QChar::ByteOrderMark) + lines.join("\r\n") + "\r\n";
}

QString csvNum(double value, int decimals) {
    QString text = QString::number(value + 0.0, 'f', decimals); // without the sign of a negative zero
    return commaIsDecimal() ? text.replace('.', ',') : text;
}
