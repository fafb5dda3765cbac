#pragma once

#include "l10n/l10n.h"
#include "models/format.h"

// Makes a document in its customer's language, else in the shop's; numbers and dates keep the shop's style.
template <class Build>
auto inDocumentLanguage(const AppSettings& settings, const Customer* customer, Build&& build) {
    const QString language = settings.documentLanguageFor(customer);
    L10n::ensure(language);
    return Fmt::with(settings, [&] { return L10n::inLanguage(language, std::forward<Build>(build)); });
}
