#include "ui/kit/each_minute.h"
#include "util/time.h"

using namespace std::chrono_literals;

EachMinute::EachMinute(std::function<void()> act) {
    next.setSingleShot(true);
    next.setTimerType(Qt::PreciseTimer);
    next.callOnTimeout([this, act = std::move(act)] {
        wait();
        act();
    });
    wait();
}

// Counted without the local time, which has an hour twice when summer time ends.
void EachMinute::wait() {
    const Time::Span gone(Time::now().micros() % Time::Span(1min).count());
    next.start(std::chrono::duration_cast<std::chrono::milliseconds>(1min - gone) + 1ms);
}
