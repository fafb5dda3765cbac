#pragma once

#include "util/task.h"

#include <exception>
#include <utility>
#include <vector>

// Holds several flows back until somebody lets them all go on. When the gate is deleted, they get `Gone`.
class Gate {
public:
    Gate() = default;
    Gate(const Gate&) = delete;
    ~Gate() {
        gone = true;
        open();
    }

    void open() {
        for (const auto flow : std::exchange(waiting, {})) flow.resume();
    }

    auto passed() {
        struct Wait {
            Gate* gate;
            bool await_ready() const { return gate->gone; }
            void await_suspend(std::coroutine_handle<> flow) const { gate->waiting.push_back(flow); }
            void await_resume() const {
                if (gate->gone) throw Gone();
            }
        };
        return Wait{this};
    }

private:
    std::vector<std::coroutine_handle<>> waiting;
    bool gone = false;
};
