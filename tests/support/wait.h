#pragma once

#include "support/patience.h"
#include "util/task.h"

#include <QTest>
#include <exception>

// Turns the event loop until something is so; false when it never comes to be.
template <class Condition> bool comesTrue(Condition condition, int milliseconds = patience) {
    return QTest::qWaitFor(condition, milliseconds);
}

// The result of a task, or its error; the event loop turns until it is there.
template <class T> T finished(Task<T> task) {
    std::conditional_t<std::is_void_v<T>, bool, std::optional<T>> result{};
    std::exception_ptr error;
    bool done = false;
    const auto follow = [&]() -> Task<> {
        try {
            if constexpr (std::is_void_v<T>)
                co_await task;
            else
                result = co_await task;
        } catch (...) {
            error = std::current_exception();
        }
        done = true;
    };
    follow();
    if (!comesTrue([&] { return done; })) throw std::runtime_error("the task never ended");
    if (error) std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>) return std::move(*result);
}
