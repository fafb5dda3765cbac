#pragma once

#include "util/notifier.h"

#include <QString>
#include <set>

// Told before the shop's data is saved for the last time: what stands on a screen alone is stored now.
inline Notifier& aboutToQuit() {
    static Notifier told;
    return told;
}

// What the program finishes before it quits, for as long as one of these lives: a message on its way, which
// is noted on the job only when the server has it.
// Named, it can be asked for, so that nobody sends it again meanwhile.
class Unfinished {
public:
    explicit Unfinished(const QString& name = {})
        : place(all.insert(name)) {}
    ~Unfinished() { all.erase(place); }
    Unfinished(const Unfinished&) = delete;
    static bool any() { return !all.empty(); }
    static bool has(const QString& name) { return all.contains(name); }

private:
    static inline std::multiset<QString> all;
    const std::multiset<QString>::iterator place;
};
