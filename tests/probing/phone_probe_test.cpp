/*
 * Runs the probe, which saves the answers of many tool commands as text files, against the
 * scripted phones. The fixture counts the progress calls, so the tests can compare commands begun
 * and ended with the files in the result. They cover the removal of names, the zip, a missing tool
 * and cancelling halfway.
 */
#include "phones.h"
#include "probing/phone_probe.h"
#include "support/wait.h"

#include <QTimer>
#include <gmock/gmock.h>

namespace {

class Probe : public testing::Test {
protected:
    ProbeResult run(const UsbDevice& device) {
        return finished(
            runProbe(device, cancel, background, [this](int command, std::optional<ProbeOutcome> outcome) {
                // The callback comes without an outcome when a command starts and with one when it
                // ends; last keeps the number of the latest one started.
                outcome ? ++ended : ++started;
                if (!outcome) last = command;
            }));
    }

    FakeTools tools;
    Background background{1};
    ProbeCancel cancel;
    int started = 0, ended = 0, last = -1;
    const UsbDevice android{"Android", "R5CR1234ABC", "Galaxy S21", "ready", {}};
};

TEST_F(Probe, KeepsWhatAPhoneSaysWithoutItsNames) {
    AndroidPhone phone{tools};
    const ProbeResult result = run(android);
    // Ten commands give a file each, and index.txt is the eleventh.
    ASSERT_EQ(result.files.size(), 11);
    EXPECT_EQ(ended, 10);
    const QString properties = result.files.value(u"getprop.txt");
    // The serial number is masked letter for letter: 11 characters become 11 X, and the 7 of the
    // network name below become 7.
    EXPECT_TRUE(properties.startsWith(
        "# adb -s XXXXXXXXXXX shell getprop\n# ok\n\n[ro.product.brand]: [samsung]\r\n"));
    EXPECT_FALSE(properties.contains("R5CR1234ABC"));
    EXPECT_TRUE(result.files.value(u"logcat.txt").endsWith("joined network \"XXXXXXX\"\n"));
    // The three lines cut are "Active sensors:", "1" and "2".
    EXPECT_TRUE(result.files.value(u"dumpsys-sensorservice.txt")
                    .endsWith("Sensor List:\n0x1) accelerometer\n[cut here: 3 more lines not saved]\n"));
    EXPECT_TRUE(result.files.value(u"tradeinmode.txt")
                    .endsWith("# failed, exit code 20\n\n[stderr]\ncmd: Can't find service\n"));
    EXPECT_TRUE(result.files.value(u"index.txt").contains("\ndf-data.txt: ok\n"));

    const QString path = result.writeZip(tools.path("Exports"));
    EXPECT_TRUE(path.endsWith(result.fileName()));
    EXPECT_EQ(result.writeZip(tools.path("Exports")), path);
    QFile zip(path);
    ASSERT_TRUE(zip.open(QFile::ReadOnly));
    EXPECT_TRUE(zip.read(2) == "PK" && zip.size() > 1000);
}

TEST_F(Probe, GoesOnWithoutTheTool) {
    const ProbeResult result = run(android);
    EXPECT_EQ(result.files.size(), 11);
    EXPECT_TRUE(result.files.value(u"index.txt").endsWith("tradeinmode.txt: tool not found\n"));
}

TEST_F(Probe, StopsAtOnceWhenNobodyWaits) {
    Apple phone{tools};
    // The fourth argument is the domain asked for. Other domains end at once with no output, so
    // the probe hangs at the battery until the timer cancels it.
    tools.program("ideviceinfo", "[ \"$4\" != com.apple.mobile.battery ] || exec sleep 60");
    QTimer::singleShot(1000, [this] { cancel.cancel(); });
    EXPECT_THROW(run({"iOS", Apple::udid, "Mette’s iPhone", "ready", {}}), Gone);
    // Commands count from 0: 0, 1 and 2 ended, and 3 was started but its end isn't reported.
    EXPECT_EQ(last, 3);
    EXPECT_EQ(ended, 3);
}

TEST(ProbeCommands, AreTheKnownOnes) {
    EXPECT_EQ(probeCommandsFor("iOS").size(), 42);
    EXPECT_EQ(probeCommandsFor("Windows").size(), 10);
    QSet<QString> names;
    // Lower case makes names that differ only in case count as one, as they would on a file system
    // that ignores case.
    for (const ProbeCommand& command : probeCommandsFor("iOS")) names += command.fileName.toLower();
    EXPECT_EQ(names.size(), 42);
}

} // namespace
