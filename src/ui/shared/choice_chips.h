#pragma once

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
