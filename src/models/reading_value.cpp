#include "models/reading_value.h"

#include "util/number.h"

#include <cmath>

QString plainNumber(double value) {
    if (value == 0) return "0";
    QString text = printed(QByteArray::number(value, 'g', 9).toDouble());
    if (text.contains('e')) text = QString::number(value, 'f', 12);
    if (!text.contains('.')) return text;
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return text == "-0" ? "0" : text;
}

QString storedDiode(double millivolts) {
    if (std::fabs(millivolts) < 3) return QString::number(std::llround(millivolts));
    return plainNumber(millivolts);
}

QString diodeMillivolts(const QString& typed) {
    const QString text = typed.trimmed().replace(',', '.');
    if (!text.contains('.')) return text;
    bool isNumber = false;
    const double value = text.toDouble(&isNumber);
    return isNumber && std::fabs(value) < 3 ? storedDiode(value * 1000) : text;
}
