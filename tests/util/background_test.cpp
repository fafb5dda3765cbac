#include "support/wait.h"
#include "util/background.h"
#include "util/errors.h"

#include <QThread>
#include <gtest/gtest.h>
#include <memory>

TEST(Background, GivesResultsAndErrorsBackOnTheOwnersThread) {
    Background background;
    const auto flow = [&]() -> Task<bool> {
        const auto work = [] { return QThread::currentThread(); };
        const auto worker = co_await background.run(work);
        co_return worker != QThread::currentThread() && QThread::currentThread() == qApp->thread();
    };
    EXPECT_TRUE(finished(flow()));
    const auto failing = [&]() -> Task<> {
        const auto work = [] { throw FileError("full"); };
        co_await background.run(work);
    };
    EXPECT_THROW(finished(failing()), FileError);
}

TEST(Background, EndsFlowsWhoseOwnerIsGone) {
    auto background = std::make_unique<Background>();
    bool worked = false, released = false, wentOn = false;
    const auto flow = [&]() -> Task<> {
        const auto held = std::shared_ptr<void>(nullptr, [&](void*) { released = true; });
        const auto work = [&] {
            QThread::msleep(20);
            worked = true;
        };
        co_await background->run(work);
        wentOn = true;
    };
    flow();
    background.reset();
    EXPECT_TRUE(worked);
    EXPECT_TRUE(released);
    EXPECT_FALSE(wentOn);
}
