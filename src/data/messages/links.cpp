#include "data/messages/links.h"

#include "models/format.h"

#include <QHash>
#include <QRegularExpression>
#include <QUrl>

namespace {

QString encoded(const QString& text) { return QString::fromLatin1(QUrl::toPercentEncoding(text, "!'()*")); }

const QHash<QString, QString>& callingCodes() {
    static const QHash<QString, QString> codes{
        {"AL", "355"}, {"AT", "43"},  {"AU", "61"},  {"BA", "387"}, {"BE", "32"},  {"BG", "359"},
        {"CA", "1"},   {"CH", "41"},  {"CY", "357"}, {"CZ", "420"}, {"DE", "49"},  {"DK", "45"},
        {"EE", "372"}, {"ES", "34"},  {"FI", "358"}, {"FR", "33"},  {"GB", "44"},  {"GR", "30"},
        {"HR", "385"}, {"HU", "36"},  {"IE", "353"}, {"IN", "91"},  {"IS", "354"}, {"IT", "39"},
        {"JP", "81"},  {"LT", "370"}, {"LU", "352"}, {"LV", "371"}, {"ME", "382"}, {"MK", "389"},
        {"MT", "356"}, {"MX", "52"},  {"NL", "31"},  {"NO", "47"},  {"NZ", "64"},  {"PL", "48"},
        {"PT", "351"}, {"RO", "40"},  {"RS", "381"}, {"SE", "46"},  {"SG", "65"},  {"SI", "386"},
        {"SK", "421"}, {"TR", "90"},  {"UA", "380"}, {"AE", "971"}, {"SA", "966"}, {"US", "1"},
        {"ZA", "27"},
    };
    return codes;
}

} // namespace

QString internationalDigits(const QString& phone, const QString& countryCode) {
    static const QRegularExpression optionalZero("\\(\\s*0\\s*\\)");
    const QString typed = phone.trimmed().remove(optionalZero);
    const QString digits = digitsOf(typed), country = countryCode.toUpper();
    if (digits.isEmpty() || typed.startsWith('+')) return digits;
    if (digits.startsWith("00")) return digits.mid(2);
    const QString code = callingCodes().value(country);
    if (code.isEmpty()) return digits;
    if (code == "1") return digits.size() == 11 && digits.startsWith('1') ? digits : code + digits;
    if (country == "HU" && digits.startsWith("06")) return code + digits.mid(2);
    // Italian numbers keep their zero abroad.
    return code + (digits.startsWith('0') && country != "IT" ? digits.mid(1) : digits);
}

QString smsNumber(const QString& phone) {
    static const QRegularExpression others("[^0-9+]");
    return QString(phone).remove(others);
}

QString smsUri(const QString& phone, const QString& text) {
    return "sms:" + smsNumber(phone) + "&body=" + encoded(text);
}

QString whatsAppUri(const QString& phone, const QString& countryCode, const QString& text) {
    return "https://wa.me/" + internationalDigits(phone, countryCode) + "?text=" + encoded(text);
}

QString emailUri(const QString& address, const QString& subject, const QString& body) {
    const QString path = QString::fromLatin1(QUrl::toPercentEncoding(address.trimmed(), "@!'()*+"));
    return "mailto:" + path + "?subject=" + encoded(subject) + "&body=" + encoded(body);
}
