#pragma once

#include "l10n/l10n.h"

#include <QRegularExpression>

// Whether the last word of a name that goes on stays small: Jan van der Berg, Maria de la Cruz. Italian
// writes such words with a capital.
inline bool endsInSmallWord(const QString& name) {
    static const QRegularExpression small(
        R"((^|\s)((van|von)( de[rn]?)?|de( la| las| los)?|del|ter|ten|af|av|zu)$)",
        QRegularExpression::CaseInsensitiveOption);
    return L10n::active() != "it" && small.match(name).hasMatch();
}
