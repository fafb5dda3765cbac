#pragma once

#include "models/enum_texts.h"
#include "ui/kit/choices.h"

// A chip for each choice, of which one is chosen.
template <class V, class F>
Elements choiceChips(const Choices<V>& choices, const std::type_identity_t<V>& current, F choose) {
    return each(choices, [&](const Choice<V>& one) {
        const bool chosen = one.value == current;
        return chip(one.label, chosen, [choose, value = one.value] { return choose(value); })
            .role(Role::radio, chosen);
    });
}

// A chip for each value of an enumeration.
template <NamedEnum E, class F> Elements choiceChips(E current, F choose) {
    Choices<E> all;
    for (const E one : allOf<E>()) all.push_back({one, labelOf(one)});
    return choiceChips(all, current, std::move(choose));
}
