#pragma once

// What a coroutine can wait for, futures included. Scopes that hold for the work inside them refuse it:
// while they waited, other work would run in their scope.
template <class T>
concept Awaitable = requires(T t) {
    t.operator co_await();
}
|| requires(T t) { operator co_await(t); }
|| requires(T t) { t.await_ready(); }
|| requires(T t) { t.isFinished(); };
