#include "models/article_number.h"

#include <algorithm>

static QChar checkDigit(const QString& twelve) {
    int sum = 0;
    for (int i = 0; i < 12; ++i) sum += twelve[i].digitValue() * (i % 2 == 0 ? 1 : 3);
    return QChar('0' + (10 - sum % 10) % 10);
}

QString completeArticleNumber(const QString& text) {
    const bool allDigits = std::ranges::all_of(text, [](QChar c) { return c >= '0' && c <= '9'; });
    if (!allDigits || (text.size() != 12 && text.size() != 13)) return {};
    const QString complete = text.left(12) + checkDigit(text);
    return text.size() == 12 || complete == text ? complete : QString();
}
