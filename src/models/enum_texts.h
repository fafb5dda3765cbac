#pragma once

#include <QString>
#include <array>
#include <optional>
#include <string_view>
#include <type_traits>

// What an enumeration's value is called in files, and in English on the screen (shown through tr).
// Each enumeration lists its values in declared order beside itself:
//     constexpr auto textsOf(BoardSide) { return std::array<EnumText, 3>{{{"top"}, {"bottom"}, {"both"}}}; }
struct EnumText {
    std::string_view name;
    std::string_view label = {};
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    textsOf(e);
};

template <NamedEnum E> constexpr std::string_view nameOf(E value) {
    return textsOf(value)[size_t(value)].name;
}

template <NamedEnum E> QString englishLabel(E value) {
    const std::string_view label = textsOf(value)[size_t(value)].label;
    return QString::fromUtf8(label.data(), qsizetype(label.size()));
}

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
