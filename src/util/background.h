#pragma once

#include "util/task.h"

#include <QObject>
#include <QThreadPool>
#include <exception>
#include <functional>
#include <list>
#include <optional>

// Runs work on other threads for one owner, which awaits the result on its own thread:
//
//     const QByteArray text = co_await background.run([copy] { return encode(copy); });
//
// The work gets copies only, never the owner's own data. Make it the owner's last member: when the owner
// goes, running work is finished first, and whoever waited for it gets `Gone`.
class Background {
public:
    explicit Background(int threads = 2);
    ~Background();
    Background(const Background&) = delete;

    template <class Work> auto run(Work work) {
        return Wait<std::invoke_result_t<Work&>, Work>(this, std::move(work));
    }

private:
    struct Waiter {
        std::coroutine_handle<> flow;
        bool done = false;
    };
    void start(Waiter* waiter, std::function<void()> work);
    void finish(Waiter* waiter);

    template <class Result, class Work> class Wait : Waiter {
    public:
        Wait(Background* owner, Work work)
            : owner(owner)
            , work(std::move(work)) {}
        bool await_ready() const { return owner->closing; }
        void await_suspend(std::coroutine_handle<> handle) {
            flow = handle;
            owner->start(this, [this] { attempt(); });
        }
        Result await_resume() {
            if (!done) throw Gone();
            if (error) std::rethrow_exception(error);
            if constexpr (!std::is_void_v<Result>) return std::move(*result);
        }

    private:
        void attempt() {
            try {
                if constexpr (std::is_void_v<Result>)
                    work();
                else
                    result.emplace(work());
            } catch (...) {
                error = std::current_exception();
            }
        }
        struct Nothing {};
        Background* owner;
        Work work;
        std::exception_ptr error;
        std::optional<std::conditional_t<std::is_void_v<Result>, Nothing, Result>> result;
    };

    QThreadPool pool;
    std::list<Waiter*> waiting;
    bool closing = false;
    QObject home; // lives on the owner's thread, where results come back
};
