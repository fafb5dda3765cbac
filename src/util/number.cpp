#include "util/number.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include <QLocale>

// The fewest digits that are read as this number again. What the standard library has for it needs
// macOS 13.3.
static char* shortest(double value, char form, char* to) {
    if (value == 0 && std::signbit(value)) *to++ = '-';
    const QByteArray text = QByteArray::number(value, form, QLocale::FloatingPointShortest);
    return std::copy(text.begin(), text.end(), to);
}

int printNumber(double value, char* to) {
    if (!std::isfinite(value)) {
        const char* name = std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
        std::strcpy(to, name);
        return int(std::strlen(name));
    }
    char* at = to;
    const double size = std::fabs(value);
    if (size != 0 && (size < 1e-6 || size >= 1e21)) {
        at = shortest(value, 'e', to);
        char* power = static_cast<char*>(std::memchr(to, 'e', at - to)) + 2;
        if (*power == '0') std::memmove(power, power + 1, --at - power); // 1e-7, not 1e-07
        return int(at - to);
    }
    if (size >= 1e16) {
        // The shortest digits, then zeros; the fixed form would print all that the value happens to have.
        char* const last = shortest(value, 'e', to);
        *last = 0;
        char* const power = std::strchr(to, 'e');
        char *const first = to + (value < 0), *const full = first + 1 + std::atoi(power + 1);
        at = power;
        if (first[1] == '.') std::memmove(first + 1, first + 2, --at - first);
        while (at < full) *at++ = '0';
        *at++ = '.', *at++ = '0';
        return int(at - to);
    }
    at = shortest(value, 'f', to);
    if (!std::memchr(to, '.', at - to)) *at++ = '.', *at++ = '0';
    return int(at - to);
}

QString printed(double value) {
    std::array<char, 32> text;
    return QString::fromLatin1(text.data(), printNumber(value, text.data()));
}
