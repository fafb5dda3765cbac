#pragma once

#include <QCoreApplication>
#include <QCoroTask>
#include <QMetaObject>
#include <coroutine>
#include <functional>
#include <memory>
#include <optional>

template <class T = void> using Task = QCoro::Task<T>;

// Ends a flow quietly whose screen has gone while it waited.
struct Gone {};

// An answer that comes later, from a dialog for example: awaited on one side, given once on the other. Who
// waits goes on in a turn of the event loop of its own, never inside the event that gave the answer.
template <class T> class Answer {
public:
    void give(T value) const {
        if (state->value) return;
        state->value = std::move(value);
        if (state->waiting) wake();
    }
    bool given() const { return state->value.has_value(); }

    bool await_ready() const { return given(); }
    void await_suspend(std::coroutine_handle<> who) const { state->waiting = who; }
    T await_resume() const { return *state->value; }

private:
    struct State {
        std::optional<T> value;
        std::coroutine_handle<> waiting;
    };
    void wake() const {
        QMetaObject::invokeMethod(
            QCoreApplication::instance(),
            [state = state] {
                if (const auto who = std::exchange(state->waiting, nullptr)) who.resume();
            },
            Qt::QueuedConnection);
    }
    std::shared_ptr<State> state = std::make_shared<State>();
};

// Lets a task wait for an answer.
template <class T> struct QCoro::detail::awaiter_type<Answer<T>> { using type = Answer<T>; };
