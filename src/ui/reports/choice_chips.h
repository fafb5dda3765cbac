#pragma once

#include "models/enum_texts.h"
#include "ui/kit/choices.h"

// A chip for each value of an enumeration, of which one is chosen.
template <NamedEnum E, class F> Elements choiceChips(E current, F choose) {
    return each(allOf<E>(), [&](E one) -> Element {
        return chip(labelOf(one), one == current, [choose, one] { return choose(one); })
            .role(Role::radio, one == current);
    });
}
