#pragma once

#include <QVariant>

// Reads the XML property lists that the tools for Apple's devices print. A map is a QVariantMap, an array a
// QVariantList, a date and encoded data stay text. What can't be read gives an invalid value.
QVariant parsePlistXml(const QString& text);
// An empty map when the text holds no map.
QVariantMap parsePlistDict(const QString& text);
