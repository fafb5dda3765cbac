#include "util/number.h"

#include <array>
#include <charconv>
#include <cmath>

QString printed(double value) {
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-Infinity" : "Infinity";
    const double size = std::fabs(value);
    const bool exponent = size != 0 && (size < 1e-6 || size >= 1e21);
    std::array<char, 64> text;
    const auto end = std::to_chars(text.data(), text.data() + text.size(), value,
                                   exponent ? std::chars_format::scientific : std::chars_format::fixed);
    const QString shown = QString::fromLatin1(text.data(), end.ptr - text.data());
    return exponent || shown.contains('.') ? shown : shown + ".0";
}
