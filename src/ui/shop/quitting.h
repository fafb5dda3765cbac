#pragma once

#include "util/notifier.h"

// Told before the shop's data is saved for the last time: what stands on a screen alone is stored now.
inline Notifier& aboutToQuit() {
    static Notifier told;
    return told;
}

// What the program finishes before it quits, for as long as one of these lives: a message on its way, which
// is noted on the job only when the server has it.
class Unfinished {
public:
    Unfinished() { ++count; }
    ~Unfinished() { --count; }
    Unfinished(const Unfinished&) = delete;
    static bool any() { return count > 0; }

private:
    static inline int count = 0;
};
