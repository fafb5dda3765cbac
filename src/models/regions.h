#pragma once

#include "models/enum_texts.h"

#include <QList>
#include <QString>

enum class NumberStyle { commaDot, dotComma, spaceComma, apostropheDot };
constexpr auto textsOf(NumberStyle) {
    return std::array{EnumText{"commaDot", "1,234.56"}, EnumText{"dotComma", "1.234,56"},
                      EnumText{"spaceComma", "1 234,56"}, EnumText{"apostropheDot", "1'234.56"}};
}
constexpr QChar groupMark(NumberStyle style) { return u",.\u00a0'"[size_t(style)]; }
constexpr QChar decimalMark(NumberStyle style) { return u".,,."[size_t(style)]; }

enum class DateStyle { dmyDot, dmySlash, dmyDash, mdySlash, ymdDash };
constexpr auto textsOf(DateStyle) {
    return std::array{EnumText{"dmyDot", "31.12.2026"}, EnumText{"dmySlash", "31/12/2026"},
                      EnumText{"dmyDash", "31-12-2026"}, EnumText{"mdySlash", "12/31/2026"},
                      EnumText{"ymdDash", "2026-12-31"}};
}

// What a shop gets by choosing its country.
struct CountryPreset {
    QString code, country, currency;
    double taxRate; // percent
    QString taxName;
    NumberStyle numberStyle;
    DateStyle dateStyle;
    bool symbolBefore;
    QString registrationLabel;
    bool pricesIncludeTax, clock24;

    QString taxLabel() const;
};

struct CurrencyInfo {
    QString code, name, symbol;
    int decimals;
};

const QList<CountryPreset>& countryPresets();
const QList<CurrencyInfo>& currencies();
// None for an unknown code; the case matters.
const CountryPreset* presetFor(const QString& countryCode);
const CurrencyInfo* currencyInfo(const QString& code);
