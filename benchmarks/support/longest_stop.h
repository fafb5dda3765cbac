#pragma once

#include <QTimer>
#include <algorithm>
#include <chrono>

// How long the interface stands still at most while something goes on.
template <class Work> double longestStop(Work work) {
    using Clock = std::chrono::steady_clock;
    double longest = 0;
    auto last = Clock::now();
    QTimer ticks;
    ticks.callOnTimeout([&] {
        const auto now = Clock::now();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(now - last).count());
        last = now;
    });
    ticks.start(0);
    work();
    return longest;
}
