#pragma once

#include "models/settings.h"

#include <QString>
#include <optional>

// In groups of four, in capitals.
QString formatIban(const QString& text);
// Well formed, and its check digits match.
bool validIban(const QString& text);
bool validBic(const QString& text);

// The shop's own payment page, filled in for one invoice; none when there is no page or nothing to pay.
std::optional<QString> paymentLinkFor(const AppSettings& settings, const QString& invoice, double amount);

struct CreditTransfer {
    QString bic, iban, name, remittance;
    double euros = 0;
};
// The text of the QR code that European banking apps read; none when they would refuse it.
std::optional<QString> epcQrPayload(const CreditTransfer& transfer);
