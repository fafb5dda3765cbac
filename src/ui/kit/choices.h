#pragma once

#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

#include <concepts>

// One of several values to choose from.
template <class V> struct Choice {
    V value;
    QString label;
    QString icon = {};
};
template <class V> using Choices = std::vector<Choice<V>>;

// The place of a value among the choices, or -1.
template <class V> int placeOf(const Choices<V>& choices, const V& value) {
    for (size_t i = 0; i < choices.size(); ++i)
        if (choices[i].value == value) return int(i);
    return -1;
}
// What the values look like, and what to do when one is chosen, for elements that don't know its type.
struct Options {
    struct One {
        QString label, icon;
    };
    std::vector<One> all;
    int chosen = -1;
    std::function<void(int)> choose;
};
template <class V, class F> Options optionsOf(Choices<V> choices, const V& current, F change) {
    Options options{.chosen = placeOf(choices, current)};
    for (const auto& choice : choices) options.all.push_back({choice.label, choice.icon});
    options.choose = [choices = std::move(choices), change = std::move(change)](int i) {
        action([change, value = choices[size_t(i)].value] { return change(value); })();
    };
    return options;
}

// A chip that does something.
Press chipLook(const QString& label, bool chosen, const QString& icon);
template <std::invocable F> Press chip(const QString& label, F tap, const QString& icon = {}) {
    return chipLook(label, false, icon).onTap(std::move(tap));
}
// A chip that is on or off; a tap turns it over, or chooses it among others.
template <std::invocable F> Press chip(const QString& label, bool chosen, F tap, const QString& icon = {}) {
    return chipLook(label, chosen, icon).role(Role::checkBox, chosen).onTap(std::move(tap));
}
// A chip that can be taken away; `tip` says what its cross does. It may do something itself.
Element removableChip(const QString& label, const QString& tip, Action remove, Action tap = {},
                      const QString& icon = {});

// A few values beside one another, of which one is chosen. With icons alone, the labels are their tips.
//     segments<View>({{View::list, tr("List"), "format_list_bulleted"}, …}, view, [this](View v) { show(v);
//     })
enum class SegmentStyle { icons, texts, small, large }; // texts fill the width, the last two their words
Element segmentsLook(Options options, SegmentStyle style);
template <class V, class F>
Element segments(Choices<V> choices, const V& current, F change, SegmentStyle style = SegmentStyle::icons) {
    return segmentsLook(optionsOf(std::move(choices), current, std::move(change)), style);
}

// Tiles of an icon over a name, as many beside one another as fit.
Element choiceTilesLook(Options options, int minTile);
template <class V, class F>
Element choiceTiles(Choices<V> choices, const V& current, F change, int minTile = 76) {
    return choiceTilesLook(optionsOf(std::move(choices), current, std::move(change)), minTile);
}

// Values below one another, each with a ring that is filled when chosen.
Element radioRowsLook(Options options);
template <class V, class F> Element radioRows(Choices<V> choices, const V& current, F change) {
    return radioRowsLook(optionsOf(std::move(choices), current, std::move(change)));
}

// Parts of a page of which one is shown.
Element tabsLook(Options options);
template <class V, class F> Element tabs(Choices<V> choices, const V& current, F change) {
    return tabsLook(optionsOf(std::move(choices), current, std::move(change)));
}
