#include "util/chain.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QStringList>
#include <stdexcept>

static void turn() {
    for (int i = 0; i < 10; ++i) QCoreApplication::processEvents();
}

TEST(ChainTest, eachStepStartsWhenTheOneBeforeHasEndedWhateverItsOutcome) {
    QStringList log;
    Answer<bool> first, second;
    Chain chain;
    const auto start = [&](const QString& name, Answer<bool> wait) -> Task<> {
        try {
            co_await chain.run([&log, name, wait]() -> Task<> {
                log << name + " starts";
                if (!co_await wait) throw std::runtime_error("failed");
                log << name + " ends";
            });
        } catch (const std::runtime_error&) {
            log << name + " fails";
        }
    };
    start("a", first);
    start("b", second);
    start("c", second);
    turn();
    EXPECT_EQ(log, QStringList({"a starts"}));
    first.give(false);
    turn();
    EXPECT_EQ(log, QStringList({"a starts", "a fails", "b starts"}));
    second.give(true);
    turn();
    EXPECT_EQ(log.mid(3), QStringList({"b ends", "c starts", "c ends"}));
    EXPECT_TRUE(chain.isIdle());
}

TEST(ChainTest, waitingStepsEndWithTheChain) {
    int ended = 0, started = 0;
    Answer<bool> wait;
    const auto use = [&](Chain& chain) -> Task<> {
        try {
            co_await chain.run([&started, wait]() -> Task<> {
                ++started;
                co_await wait;
            });
        } catch (const Gone&) {
            ++ended;
        }
    };
    {
        Chain chain;
        use(chain);
        use(chain);
    }
    turn();
    EXPECT_EQ(started, 1);
    EXPECT_EQ(ended, 1);
    wait.give(true);
    turn();
}

TEST(AnswerTest, whoWaitsIsToldWhenNobodyIsLeftToAnswer) {
    bool gone = false, answered = false;
    const auto wait = [&](Answer<int>::Wait answer) -> Task<> {
        try {
            co_await answer;
            answered = true;
        } catch (const Gone&) {
            gone = true;
        }
    };
    {
        Answer<int> answer;
        wait(answer);
    }
    turn();
    EXPECT_TRUE(gone);
    EXPECT_FALSE(answered);
}
