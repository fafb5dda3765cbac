#include "app/main_runtime.h"
#include "app/one_program.h"
#include "support/wait.h"
#include "util/files.h"

#include <QCoreApplication>
#include <QFile>
#include <QStandardPaths>
#include <gtest/gtest.h>
#include <thread>

#ifdef Q_OS_LINUX
// No place for a sign here, as on some desktops: the window isn't closed then without a question.
TEST(MainRuntime, StartsWithTheComputerWhileThisIsTheMainOne) {
    const QString entry =
        QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/autostart/quelmo.desktop";
    int failures = 0;
    MainRuntime runtime({.open = [] {}, .quit = [] {}, .failed = [&] { ++failures; }});
    makeFolder(entry.section('/', 0, -2));
    writeFile(entry, "somebody's own");
    runtime.follow({.main = false});
    EXPECT_EQ(readFile(entry), "somebody's own");

    runtime.follow({.main = true});
    EXPECT_TRUE(
        readFile(entry).contains("\nExec=\"" + QCoreApplication::applicationFilePath().toUtf8() + '"'));
    runtime.follow({.main = true, .devices = 2, .startWithComputer = false});
    EXPECT_FALSE(QFile::exists(entry));
    runtime.follow({.main = true, .devices = 2});
    EXPECT_TRUE(QFile::exists(entry));
    EXPECT_FALSE(runtime.outlivesWindow());
    EXPECT_EQ(failures, 1);
    runtime.follow({.main = false});
    EXPECT_FALSE(QFile::exists(entry));
}
#endif

TEST(OneProgram, ShowsTheOneThatRuns) {
    EXPECT_FALSE(OneProgram::showRunning());
    int shown = 0;
    const OneProgram running([&] { ++shown; });
    std::atomic<int> answer = -1;
    std::thread second([&] { answer = OneProgram::showRunning(); });
    EXPECT_TRUE(comesTrue([&] { return answer >= 0; }));
    second.join();
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(shown, 1);
}
