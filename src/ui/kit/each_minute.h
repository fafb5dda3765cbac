#pragma once

#include <QTimer>
#include <functional>

// Acts as each minute of the clock begins, for what changes with the time alone: what was promised for three
// is late at three, and at midnight a new day begins. Also on a computer that slept meanwhile.
class EachMinute {
public:
    explicit EachMinute(std::function<void()> act);

private:
    void wait();
    QTimer next;
};
