#pragma once

#include "l10n/l10n.h"

#include <array>
#include <optional>
#include <string_view>
#include <type_traits>

// What an enumeration's value is called in files, and in English on the screen. Each enumeration lists its
// values in declared order beside itself:
//     constexpr auto textsOf(ItemKind) {
//         return std::array{EnumText{"service", trLater("Service")}, EnumText{"part", trLater("Part")}};
//     }
struct EnumText {
    std::string_view name;
    const char* label = "";
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    textsOf(e);
};

template <NamedEnum E> constexpr std::string_view nameOf(E value) {
    return textsOf(value)[size_t(value)].name;
}

template <NamedEnum E> QString englishLabel(E value) {
    return QString::fromUtf8(textsOf(value)[size_t(value)].label);
}
template <NamedEnum E> QString labelOf(E value) { return tr(englishLabel(value)); }

template <NamedEnum E> constexpr std::optional<E> enumNamed(std::string_view name) {
    constexpr auto texts = textsOf(E{});
    for (size_t i = 0; i < texts.size(); ++i)
        if (texts[i].name == name) return E(i);
    return {};
}

// All values in declared order, as pickers offer them.
template <NamedEnum E> constexpr auto allOf() {
    std::array<E, textsOf(E{}).size()> values{};
    for (size_t i = 0; i < values.size(); ++i) values[i] = E(i);
    return values;
}
