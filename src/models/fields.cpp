#include "models/fields.h"

#include "util/number.h"

#include <array>
#include <charconv>
#include <cmath>

namespace {

char* escaped(char16_t c, char* to) {
    static constexpr char hex[] = "0123456789abcdef";
    *to++ = '\\';
    switch (c) {
    case '"':
    case '\\': *to++ = char(c); break;
    case '\b': *to++ = 'b'; break;
    case '\f': *to++ = 'f'; break;
    case '\n': *to++ = 'n'; break;
    case '\r': *to++ = 'r'; break;
    case '\t': *to++ = 't'; break;
    default: *to++ = 'u', *to++ = '0', *to++ = '0', *to++ = hex[c >> 4], *to++ = hex[c & 15];
    }
    return to;
}

char* utf8(char32_t c, char* to) {
    if (c < 0x800)
        *to++ = char(0xC0 | c >> 6);
    else {
        if (c < 0x10000)
            *to++ = char(0xE0 | c >> 12);
        else
            *to++ = char(0xF0 | c >> 18), *to++ = char(0x80 | (c >> 12 & 63));
        *to++ = char(0x80 | (c >> 6 & 63));
    }
    *to++ = char(0x80 | (c & 63));
    return to;
}

} // namespace

void writeText(QStringView text, std::string& out) {
    std::array<char, 512> buffer;
    char *at = buffer.data(), *const full = at + buffer.size() - 8;
    *at++ = '"';
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t c = text[i].unicode();
        if (c >= 0x20 && c < 0x80 && c != '"' && c != '\\')
            *at++ = char(c);
        else if (c < 0x80)
            at = escaped(c, at);
        else if (!QChar::isSurrogate(c))
            at = utf8(c, at);
        else if (QChar::isHighSurrogate(c) && i + 1 < text.size() && text[i + 1].isLowSurrogate())
            at = utf8(QChar::surrogateToUcs4(c, text[++i].unicode()), at);
        else
            at = utf8(0xFFFD, at); // half a character, cut by someone
        if (at >= full) out.append(buffer.data(), at), at = buffer.data();
    }
    *at++ = '"';
    out.append(buffer.data(), at);
}

void writeNumber(double value, std::string& out) {
    std::array<char, 32> text;
    out.append(text.data(), printNumber(std::isfinite(value) ? value : 0, text.data()));
}

void writeNumber(qint64 value, std::string& out) {
    std::array<char, 24> text;
    out.append(text.data(), std::to_chars(text.data(), text.data() + text.size(), value).ptr);
}

void writeTime(Time value, std::string& out) {
    std::array<char, 34> text;
    text[0] = '"';
    const int length = value.writeIso(text.data() + 1);
    text[length + 1] = '"';
    out.append(text.data(), length + 2);
}
