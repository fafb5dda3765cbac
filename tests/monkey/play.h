#pragma once

#include "util/time.h"

#include <QString>
#include <random>

// What the random people share: their dice, the step that they are at, and the clock.
struct Play {
    std::mt19937 dice;
    int step = 0, steps = 0;
    Time now = Time::local(2026, 3, 5, 10);

    int below(int n) { return n > 0 ? int(dice() % unsigned(n)) : 0; }
    bool chance(int percent) { return below(100) < percent; }
    template <class List> auto oneOf(const List& list) {
        return std::empty(list) ? std::decay_t<decltype(list[0])>()
                                : list[size_t(below(int(std::size(list))))];
    }
    void say(const QString& text) const { fprintf(stderr, "%d %s\n", step, qPrintable(text)); }
};
inline Play play;
