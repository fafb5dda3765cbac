#pragma once

#include "util/task.h"

#include <QTimer>
#include <chrono>

//     co_await pause(50ms, this);
//
// Who waits gets `Gone` when the object, or the program, goes before.
inline Answer<bool>::Wait pause(std::chrono::milliseconds time, QObject* object) {
    const Answer<bool> over;
    QTimer::singleShot(time, object, [over] { over.give(true); });
    return over;
}
