#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>

// One line for each figure: its name, the value and the unit.
inline void figure(const char* name, double value, const char* unit) {
    std::printf("%s %.4g %s\n", name, value, unit);
    std::fflush(stdout);
}

// The shortest of several runs, in milliseconds: what else the machine does only ever adds. Throwing the
// result away isn't counted.
template <class Work> double milliseconds(int runs, Work work) {
    using Clock = std::chrono::steady_clock;
    double best = 1e300;
    for (int i = 0; i < runs; ++i) {
        const auto start = Clock::now();
        [[maybe_unused]] const auto result = work();
        best = std::min(best, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    return best;
}
