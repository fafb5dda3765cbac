#pragma once

#include "util/task.h"

#include <deque>

// Work that must not overlap: each step starts when the one before has ended, whatever its outcome.
//
//     co_await saving.run([=]() -> Task<> { … });
//
// Steps that haven't started when the chain goes end with `Gone`.
class Chain {
public:
    Chain() = default;
    Chain(const Chain&) = delete;
    ~Chain() {
        turns->over = true;
        turns->waiting.clear();
    }

    template <class Step> std::invoke_result_t<Step> run(Step step) { return next(turns, std::move(step)); }
    bool isIdle() const { return !turns->busy; }

private:
    struct Turns {
        bool busy = false, over = false;
        std::deque<Answer<bool>> waiting;
    };
    struct Turn {
        std::shared_ptr<Turns> turns;
        ~Turn() {
            turns->busy = !turns->waiting.empty();
            if (!turns->busy) return;
            const Answer<bool> next = turns->waiting.front();
            turns->waiting.pop_front();
            next.give(true);
        }
    };
    static Answer<bool>::Wait enqueue(Turns& turns) {
        Answer<bool> turn;
        if (std::exchange(turns.busy, true))
            turns.waiting.push_back(turn);
        else
            turn.give(true);
        return turn;
    }
    template <class Step> static std::invoke_result_t<Step> next(std::shared_ptr<Turns> turns, Step step) {
        co_await enqueue(*turns);
        if (turns->over) throw Gone(); // after its turn had come
        const Turn turn{turns};
        co_return co_await step();
    }

    std::shared_ptr<Turns> turns = std::make_shared<Turns>();
};
