#pragma once

#include <QString>

// The 13 digits of an article's EAN, whose check digit is added when it is missing. Empty when the text is no
// such number.
QString completeArticleNumber(const QString& text);
