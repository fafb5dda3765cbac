#pragma once

#include <QCoroTask>
#include <coroutine>
#include <memory>
#include <optional>

#ifndef __clang__
#error "Remove this build folder and configure again, with clang++: this compiler breaks waiting code."
#endif

template <class T = void> using Task = QCoro::Task<T>;

// Ends a flow quietly: its screen has gone while it waited, or nobody is left who could answer. Not a
// std::exception, so that no flow takes it for a failure.
struct Gone {};

// A flow that waits to be continued.
struct Waiting {
    std::coroutine_handle<> flow;
    bool over = false; // there will be no answer
};
// Continues it in a turn of the event loop of its own, never inside the event that gives the answer. When the
// program ends before that, the flow ends with `Gone`, so that it releases what it holds.
void resumeLater(std::shared_ptr<Waiting> who);

// An answer that comes later, from a dialog for example: awaited on one side, given once on the other. When
// the last one who could give it lets go of it, who waits gets `Gone`.
template <class T> class Answer {
    struct State : Waiting {
        std::optional<T> value;
    };
    // Shared by all who can answer.
    struct Giver {
        std::shared_ptr<State> state = std::make_shared<State>();
        ~Giver() {
            if (state->value) return;
            state->over = true;
            resumeLater(state);
        }
    };

public:
    void give(T value) const {
        if (giver->state->value) return;
        giver->state->value = std::move(value);
        resumeLater(giver->state);
    }
    bool given() const { return giver->state->value.has_value(); }

    // Waits without being one who could answer.
    class Wait {
    public:
        Wait(const Answer& answer)
            : state(answer.giver->state) {}
        bool await_ready() const { return state->value || state->over; }
        void await_suspend(std::coroutine_handle<> who) const { state->flow = who; }
        T await_resume() const {
            if (state->over) throw Gone();
            return *state->value;
        }

    private:
        std::shared_ptr<State> state;
    };

private:
    std::shared_ptr<Giver> giver = std::make_shared<Giver>();
};

// Lets a task wait for an answer.
template <class T> struct QCoro::detail::awaiter_type<Answer<T>> { using type = typename Answer<T>::Wait; };

// Starts a function that returns a flow, and keeps what the function has captured until the flow has ended.
template <class F> std::invoke_result_t<F> kept(F flow) { co_return co_await flow(); }
