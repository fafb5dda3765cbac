#include "models/payment_details.h"
#include "util/money.h"

#include <QRegularExpression>
#include <QStringList>
#include <QUrl>
#include <algorithm>
#include <cmath>

namespace {

QString compact(QString text) {
    static const QRegularExpression blanks("\\s+", QRegularExpression::UseUnicodePropertiesOption);
    return text.remove(blanks).toUpper();
}

bool matches(const QString& text, const char* pattern) {
    return QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(text).hasMatch();
}

QString inAddress(const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text)); }

QString twoDecimals(double amount) { return QString::number(amount, 'f', 2); }

} // namespace

QString formatIban(const QString& text) {
    const QString iban = compact(text);
    QStringList groups;
    for (qsizetype i = 0; i < iban.size(); i += 4) groups.push_back(iban.mid(i, 4));
    return groups.join(' ');
}

// ISO 13616: letters count as 10 to 35, and the whole number leaves 1 when divided by 97.
bool validIban(const QString& text) {
    const QString iban = compact(text);
    if (!matches(iban, "[A-Z]{2}[0-9]{2}[A-Z0-9]{10,30}")) return false;
    int rest = 0;
    for (const QChar sign : iban.mid(4) + iban.left(4))
        rest = sign.isDigit() ? (rest * 10 + sign.digitValue()) % 97
                              : (rest * 100 + sign.unicode() - 'A' + 10) % 97;
    return rest == 1;
}

bool validBic(const QString& text) { return matches(compact(text), "[A-Z]{6}[A-Z0-9]{2}([A-Z0-9]{3})?"); }

std::optional<QString> paymentLinkFor(const AppSettings& settings, const QString& invoice, double amount) {
    QString link = settings.paymentLink.trimmed();
    if (link.isEmpty() || !(amount > moneyTolerance)) return {};
    // Rounded like the amount that the customer reads beside it.
    const double units = std::pow(10, std::max(settings.currencyDecimals, 0));
    return link.replace("{amount}", twoDecimals(std::round(amount * units) / units))
        .replace("{invoice}", inAddress(invoice));
}

// The European Payments Council's guideline for SEPA credit transfers, version 002.
std::optional<QString> epcQrPayload(const CreditTransfer& transfer) {
    const QString name = transfer.name.trimmed();
    if (name.isEmpty() || !validIban(transfer.iban)) return {};
    if (!(transfer.euros > 0 && transfer.euros <= 999999999.99)) return {};
    const QString purpose, structuredReference;
    return QStringList{"BCD",
                       "002",
                       "1", // UTF-8
                       "SCT",
                       validBic(transfer.bic) ? compact(transfer.bic) : QString(),
                       name.left(70),
                       compact(transfer.iban),
                       "EUR" + twoDecimals(transfer.euros),
                       purpose,
                       structuredReference,
                       transfer.remittance.trimmed().left(140)}
        .join('\n');
}
