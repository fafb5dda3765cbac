#pragma once

#include "l10n/l10n.h"

// A label as a word inside a sentence: small, except in German, where nouns keep their capitals.
inline QString inSentence(const QString& label) { return L10n::active() == "de" ? label : label.toLower(); }
