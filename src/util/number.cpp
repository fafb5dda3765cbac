#include "util/number.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>

int printNumber(double value, char* to) {
    if (!std::isfinite(value)) {
        const char* name = std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
        std::strcpy(to, name);
        return int(std::strlen(name));
    }
    char* const end = to + 32;
    char* at = to;
    const double size = std::fabs(value);
    if (size != 0 && (size < 1e-6 || size >= 1e21)) {
        at = std::to_chars(to, end, value, std::chars_format::scientific).ptr;
        char* power = static_cast<char*>(std::memchr(to, 'e', at - to)) + 2;
        if (*power == '0') std::memmove(power, power + 1, --at - power); // 1e-7, not 1e-07
        return int(at - to);
    }
    if (size >= 1e16) {
        // The shortest digits, then zeros; the fixed form would print all that the value happens to have.
        char* const last = std::to_chars(to, end, value, std::chars_format::scientific).ptr;
        *last = 0;
        char* const power = std::strchr(to, 'e');
        char *const first = to + (value < 0), *const full = first + 1 + std::atoi(power + 1);
        at = power;
        if (first[1] == '.') std::memmove(first + 1, first + 2, --at - first);
        while (at < full) *at++ = '0';
        *at++ = '.', *at++ = '0';
        return int(at - to);
    }
    at = std::to_chars(to, end, value, std::chars_format::fixed).ptr;
    if (!std::memchr(to, '.', at - to)) *at++ = '.', *at++ = '0';
    return int(at - to);
}

QString printed(double value) {
    std::array<char, 32> text;
    return QString::fromLatin1(text.data(), printNumber(value, text.data()));
}
