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

// Whether an enumeration declares this value: the compiler writes one that it doesn't as a number.
template <auto value> constexpr bool isDeclared() {
    return std::string_view(__PRETTY_FUNCTION__).find("value = (") == std::string_view::npos;
}

template <NamedEnum E> constexpr EnumText entryOf(E value) {
    constexpr auto texts = textsOf(E{});
    static_assert(!isDeclared<E(texts.size())>(), "textsOf() lacks a value of this enumeration");
    return texts[size_t(value)];
}
template <NamedEnum E> constexpr std::string_view nameOf(E value) { return entryOf(value).name; }
template <NamedEnum E> QString englishLabel(E value) { return QString::fromUtf8(entryOf(value).label); }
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
