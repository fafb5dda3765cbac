#pragma once

#include "l10n/l10n.h"
#include "ui/kit/choices.h"

// "Automatic (Dansk)": the language that follows from the country.
inline QString automaticLanguage(const QString& countryCode) {
    return tr("Automatic ({language})", {{"language", languageOf(languageForCountry(countryCode)).name}});
}

// The app languages by their own names, after a choice that leaves it open.
inline Choices<QString> languagesAfter(const QString& open) {
    Choices<QString> all{{QString(), open}};
    for (const Language& one : appLanguages()) all.push_back({one.code, QString::fromUtf8(one.name)});
    return all;
}
