#pragma once

#include "util/task.h"

#include <QTest>

// The result of a task; the event loop turns until it is there.
template <class T> T finished(Task<T> task) { return QCoro::waitFor(std::move(task)); }

// Turns the event loop until something is so; false when it never comes to be.
template <class Condition> bool comesTrue(Condition condition, int milliseconds = 10000) {
    return QTest::qWaitFor(condition, milliseconds);
}
