#pragma once

#include "util/task.h"

#include <QTest>
#include <exception>

// Turns the event loop until something is so; false when it never comes to be.
template <class Condition> bool comesTrue(Condition condition, int milliseconds = 10000) {
    return QTest::qWaitFor(condition, milliseconds);
}

// The result of a task, or its error; the event loop turns until it is there.
template <class T> T finished(Task<T> task) {
    std::exception_ptr error;
    bool done = false;
    const auto follow = [&]() -> Task<> {
        try {
            co_await task;
        } catch (...) {
            error = std::current_exception();
        }
        done = true;
    };
    follow();
    if (!comesTrue([&] { return done; }, 60000)) throw std::runtime_error("the task never ended");
    if (error) std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>) {
        std::optional<T> result;
        const auto take = [&]() -> Task<> { result = co_await std::move(task); };
        take();
        return std::move(*result);
    }
}
