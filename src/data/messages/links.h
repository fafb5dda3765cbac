#pragma once

#include <QString>

// What hands a finished text to an app outside.

// With the country's calling code, digits only; empty when there is none in the number.
QString internationalDigits(const QString& phone, const QString& countryCode);
QString smsNumber(const QString& phone); // as phones dial it

QString smsUri(const QString& phone, const QString& text);
QString whatsAppUri(const QString& phone, const QString& countryCode, const QString& text);
QString emailUri(const QString& address, const QString& subject, const QString& body);
