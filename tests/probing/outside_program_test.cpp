/*
 * Puts small shell scripts in the place of real tools and checks what comes back from them:
 * arguments, output, exit code and time limits. The fixture installs a script as adb, starts it
 * through runOutside and waits with finished; the later tests call DeviceTools::run themselves,
 * where a missing tool throws and a slow one still gives a result.
 */
#include "fake_tools.h"
#include "probing/device_tools.h"
#include "support/wait.h"

#include <QElapsedTimer>
#include <gmock/gmock.h>

using namespace std::chrono_literals;

namespace {

class OutsideTools : public testing::Test {
protected:
    ProgramEnd run(const QByteArray& script, QStringList arguments = {},
                   std::chrono::milliseconds timeout = 20s) {
        tools.program("adb", script);
        return finished(runOutside({"adb", arguments, timeout, {}}));
    }

    FakeTools tools;
};

TEST_F(OutsideTools, GetEachArgumentAsItIs) {
    // printf repeats its format for each argument, so a bar follows each one and the empty
    // argument shows as two bars in a row.
    const QStringList arguments{"two words", "$(touch hacked); `id`", "", "\"'*"};
    EXPECT_EQ(run("printf '%s|' \"$@\"", arguments).output, arguments.join('|') + '|');
}

TEST_F(OutsideTools, SayWhatTheyLike) {
    const ProgramEnd broken = run("printf 'a\\xff\\xc3b'; printf oops >&2; exit 3");
    // 0xff can't occur in UTF-8 and 0xc3 lacks its second byte, so each becomes one replacement
    // character and the b after them survives.
    EXPECT_EQ(broken.output, QString::fromUtf8("a\uFFFD\uFFFDb"));
    EXPECT_EQ(broken.errors, "oops");
    EXPECT_EQ(broken.exitCode, 3);

    const ProgramEnd endless = run("head -c 9000000 /dev/zero | tr '\\0' x");
    // Output is kept up to at least 8 MiB (8,388,608 bytes) and the rest dropped, yet the script
    // can write all 9,000,000 bytes and end with 0.
    EXPECT_GE(endless.output.size(), 8 * 1024 * 1024);
    EXPECT_LT(endless.output.size(), 9'000'000);
    EXPECT_EQ(endless.exitCode, 0);
}

TEST_F(OutsideTools, MayLeaveSomethingRunningThatHoldsTheirOutput) {
    QElapsedTimer watch;
    watch.start();
    // The sleep inherits the output and holds it open for 30 seconds, so an answer within 20 shows
    // that the end of the script counts, not the closing of its output.
    EXPECT_EQ(run("sleep 30 & echo started").output, "started\n");
    EXPECT_LT(watch.elapsed(), 20'000);
}

TEST_F(OutsideTools, AreKilledWhenTheyIgnoreTheRequestToEnd) {
    QElapsedTimer watch;
    watch.start();
    const ProgramEnd end = run("echo $$ > pid; trap '' TERM; while :; do sleep 0.1; done", {}, 200ms);
    EXPECT_TRUE(end.timedOut);
    EXPECT_LT(watch.elapsed(), 20'000);
    EXPECT_FALSE(tools.isRunning());
}

TEST_F(OutsideTools, EndWhenNobodyWaitsForThem) {
    // With exec the sleep takes over the process id just written, so isRunning watches the process
    // that has to end.
    tools.program("adb", "echo $$ > pid; exec sleep 300");
    auto token = std::make_unique<ProbeCancel>();
    const auto running = DeviceTools::run("adb", {}, *token);
    ASSERT_TRUE(comesTrue([&] { return tools.isRunning(); }));
    token.reset();
    EXPECT_TRUE(comesTrue([&] { return !tools.isRunning(); }));
    EXPECT_TRUE(comesTrue([&] { return running.isReady(); }));
}

TEST_F(OutsideTools, ThatAreMissingAreNamed) {
    try {
        finished(DeviceTools::run("idevice_id", {"-l"}));
        FAIL();
    } catch (const ToolMissingException& missing) {
        EXPECT_EQ(missing.tool, "idevice_id");
        EXPECT_TRUE(missing.message.startsWith("idevice_id was not found."));
    }
}

TEST_F(OutsideTools, ThatAreSlowAnswerWithThat) {
    tools.program("adb", "echo half; exec sleep 300");
    const ToolResult result = finished(DeviceTools::run("adb", {}, {}, 1s));
    EXPECT_EQ(result.exitCode, -1);
    // The "half" already printed is dropped in favour of the message.
    EXPECT_EQ(result.all(), "adb timed out");
}

} // namespace
