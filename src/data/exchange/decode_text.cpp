#include "data/exchange/decode_text.h"

#include "data/exchange/code_pages.h"
#include "l10n/l10n.h"

#include <QStringDecoder>
#include <algorithm>

namespace {

QString decode(const QByteArray& bytes, const char16_t* upperHalf) {
    QString text(bytes.size(), Qt::Uninitialized);
    std::ranges::transform(bytes, text.begin(), [upperHalf](char byte) {
        const auto code = uchar(byte);
        return code < 128 ? QChar(code) : QChar(upperHalf[code - 128]);
    });
    return text;
}

// Letters that only one of the two code pages of Windows has tell them apart.
bool isCentral(const QByteArray& bytes, const QString& language) {
    static constexpr QByteArrayView central("\xB3\xB9\x9C\x9F\x8C\x8F\xAF\xFE\xDE"); // łąśźŚŹŻţŢ
    static constexpr QByteArrayView western("\xF8\xE5\xD8\xC5\xE8\xE0\xF9\xF2\xEC"); // øåØÅèàùòì
    const auto count = [&](QByteArrayView letters) {
        return std::ranges::count_if(bytes,
                                     [&](char byte) { return uchar(byte) >= 128 && letters.contains(byte); });
    };
    const auto more = count(central) - count(western);
    return more > 0 || (more == 0 && (language == "pl" || language == "ro"));
}

// How often a character stands where one belongs: a small letter within a word, a capital before one or among
// others.
qint64 wellPlaced(const QString& text) {
    static const QString small("æøåäöüßéèàùòìçñáíóúêâîôûëïąćęłńśźżășțşţ"), signs("’‘“”„–—…€™®©•°·«»¿¡");
    static const QString capitals = small.toUpper();
    const auto isLetter = [](QChar c) { return c.unicode() < 128 && c.isLetter(); };
    qint64 count = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (c.unicode() < 128) continue;
        const QChar before = i ? text[i - 1] : QChar(' '),
                    after = i + 1 < text.size() ? text[i + 1] : QChar(' ');
        if (!isLetter(before) && !isLetter(after)) continue;
        const bool startsWord = !isLetter(before), amongCapitals = before.isUpper() && !after.isLower();
        count +=
            small.contains(c) || signs.contains(c) || (capitals.contains(c) && (startsWord || amongCapitals));
    }
    return count;
}

} // namespace

QString decodeText(const QByteArray& bytes) {
    if (bytes.startsWith("\xFF\xFE")) return QStringDecoder(QStringDecoder::Utf16LE)(bytes);
    if (bytes.startsWith("\xFE\xFF")) return QStringDecoder(QStringDecoder::Utf16BE)(bytes);

    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString text = utf8(bytes);
    if (!utf8.hasError()) return text;

    const QString language = L10n::active();
    const QString windows = decode(bytes, isCentral(bytes, language) ? windowsCentral : windowsWestern);
    const QString mac = decode(bytes, language == "pl" ? macCentral : macWestern);
    return wellPlaced(mac) > wellPlaced(windows) ? mac : windows;
}
