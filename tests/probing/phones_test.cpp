/*
 * Reads the scripted phones through AndroidReader and IosReader and compares the lists and reports
 * with what a shop should see. Each fixture sets up the tools, then the phone on them; a test
 * changes answer files or replaces a script, reads again and looks rows up by section and label.
 * Phones that tell little must still give a report with unknown values, while a phone that goes
 * away during the reading must give an error instead of half a report.
 */
#include "phones.h"
#include "probing/android_reader.h"
#include "probing/ios_reader.h"
#include "support/wait.h"

#include <gmock/gmock.h>

namespace {

// "value | status" of a row; empty when there is no such row.
QString row(const DeviceReport& report, const QString& section, const QString& label) {
    // Titles and labels must match exactly and the first match wins. An empty result equals "", so
    // a table entry that expects "" demands that the row is absent.
    for (const ReportSection& s : report.sections)
        for (const ReportRow& r : s.rows)
            if (s.title == section && r.label == label)
                return r.value + " | " + QString::fromLatin1(nameOf(r.status).data());
    return {};
}

class Android : public testing::Test {
protected:
    DeviceReport read() { return finished(AndroidReader::read("R5CR1234ABC")); }
    // Text that isn't found leaves the file as it was. A failed ASSERT leaves just this helper,
    // and the test that called it goes on.
    void replace(const QString& file, const QByteArray& from, const QByteArray& to) {
        QFile old(tools.path(file));
        ASSERT_TRUE(old.open(QFile::ReadOnly));
        tools.file(file, old.readAll().replace(from, to));
    }

    FakeTools tools;
    // Must come after tools, since members are built in the order they are declared and the phone
    // writes its files there at once.
    AndroidPhone phone{tools};
    // The date is fixed because the age of the patch and the time in the file name both depend on
    // it.
    ClockOverride clock{[] { return Time::local(2026, 3, 5, 10); }}; // 180 days after the patch
};

TEST_F(Android, PhonesAreListedWithWhatToDo) {
    const auto devices = finished(AndroidReader::list());
    ASSERT_EQ(devices.size(), 4);
    // Joined without separators, the three fields are checked in one go: the id, the model with
    // its underscore turned into a space, and the state.
    EXPECT_EQ(devices[0].id + devices[0].name + devices[0].state, "R5CR1234ABCGalaxy S21ready");
    EXPECT_EQ(devices[1].name + devices[1].state, "Android deviceunauthorized");
    EXPECT_EQ(devices[1].hint, "Unlock the phone and tap \"Allow USB debugging\".");
    EXPECT_EQ(devices[2].state, "offline");
    // The hint repeats the word adb gave for the state, here recovery, while the state itself is
    // reduced to offline.
    EXPECT_EQ(devices[2].hint, "Device is recovery. Reconnect the cable.");
    EXPECT_TRUE(devices[3].hint.startsWith("This computer isn't allowed to use the phone."));

    // A list without phones, no answer at all and an error text all mean no phones, and none of
    // them throws.
    for (const char* nothing : {"List of devices attached\n\n", "", "adb: error"}) {
        tools.file("devices", nothing);
        EXPECT_TRUE(finished(AndroidReader::list()).isEmpty());
    }
}

TEST_F(Android, PhoneIsReadIntoAReport) {
    const DeviceReport report = read();
    EXPECT_EQ(report.model, "Galaxy S21 5G");
    EXPECT_EQ(report.osVersion, "Android 14");
    // 3,120,000 of 4,000,000 is 78%, which the table below expects as worth attention.
    EXPECT_EQ(report.batteryHealth, 78);
    EXPECT_EQ(report.cycles, 412);
    EXPECT_EQ(report.fileStem(), "Galaxy-S21-5G_R5CR1234ABC_20260305-1000");
    // The limits show in pairs of tests: 45.1 °C needs attention here, while the 45.0 °C of the
    // iPhone is normal; 412 cycles are normal here, while the 801 of the next test are not. The
    // brand is written "samsung" in the answer and gets its capital in the report.
    const std::vector<std::array<const char*, 3>> rows{
        {"Device", "Model", "Samsung Galaxy S21 5G (SM-G991B) | info"},
        {"Device", "Hardware", ""},
        {"Battery", "Battery condition", "Good | normal"},
        {"Battery", "Battery health", "78% | attention"},
        {"Battery", "Charge cycles", "412 | normal"},
        {"Battery", "Design capacity", "4000 mAh | info"},
        {"Battery", "Temperature", "45.1 °C | attention"},
        {"Storage and memory", "Free space", "9.5 GB (10%) | normal"},
        {"Storage and memory", "RAM", "7.3 GB | info"},
        {"Security", "Security patch", "2025-09-06 (180 days old) | normal"},
        {"Security", "Bootloader", "Unlocked or modified (orange) | attention"},
        {"Security", "Root", "Not detected | normal"},
        {"Parts (confirm on device)", "Mainboard",
         "Check the manufacturer's parts/service info or visually inspect | unknown"}};
    for (const auto& [section, label, expected] : rows)
        EXPECT_EQ(row(report, section, label), expected) << label;
}

TEST_F(Android, PhoneThatTellsLittleIsStillReported) {
    for (const char* file : {"battery", "storage", "memory"}) tools.file(file, "");
    tools.file("su", "/system/xbin/su\n");
    // The count now comes from its own file, as the battery answer that held 412 has just been
    // emptied.
    tools.file("cycles", "801\n");
    // The property stays but its brackets are empty, so this tests a blank date and not an absent
    // one.
    replace("properties", "2025-09-06", "");
    const DeviceReport report = read();
    EXPECT_EQ(row(report, "Battery", "Battery condition"), "Unknown | unknown");
    EXPECT_EQ(row(report, "Battery", "Charge cycles"), "801 | attention");
    EXPECT_EQ(row(report, "Security", "Security patch"), "Unknown | unknown");
    EXPECT_EQ(row(report, "Security", "Root"), "Root indicators found | fail");
    EXPECT_EQ(report.storage, "");
    // Only the root finding counts as a problem; the cycles that need attention are left out of
    // the sentence.
    EXPECT_EQ(report.verdict(), "1 problem found");
}

TEST_F(Android, PhoneThatLeavesGivesNoReport) {
    // The first reading loses the phone after the memory answer. That leaves the file gone behind,
    // so the second fails from its first question to the phone.
    tools.file("leaves", "");
    EXPECT_THROW(read(), ShownError);
    EXPECT_THROW(read(), ShownError); // and from the start
}

class IPhone : public testing::Test {
protected:
    DeviceReport read() { return finished(IosReader::read(Apple::udid)); }
    FakeTools tools;
    Apple phone{tools};
};

TEST_F(IPhone, IsListedOnce) {
    const auto devices = finished(IosReader::list());
    // Three lines were listed: the phone twice and one marked as network.
    ASSERT_EQ(devices.size(), 1);
    EXPECT_EQ(devices[0].name, "Mette’s iPhone");
    EXPECT_EQ(devices[0].state, "ready");

    tools.file("validate", "ERROR: Could not validate with device X because a passcode is set.\n");
    const UsbDevice locked = finished(IosReader::list())[0];
    EXPECT_EQ(locked.state, "pair");
    EXPECT_EQ(locked.hint, "Unlock the device with its passcode, then tap Trust.");
    // The pair answer asks for the trust dialog to be accepted. The script still ends with 0, so
    // the refusal can be told from the text alone.
    EXPECT_FALSE(finished(IosReader::pair(Apple::udid)).ok);
}

TEST_F(IPhone, CannotBeSeenWithoutItsService) {
    tools.program("idevice_id", "echo 'ERROR: Unable to retrieve device list!' >&2; exit 255");
    const auto devices = finished(IosReader::list());
    // A failing service shows as one entry without an id, so the list has something to explain
    // instead of being empty.
    ASSERT_EQ(devices.size(), 1);
    EXPECT_EQ(devices[0].id, "");
    EXPECT_EQ(devices[0].state, "offline");
}

TEST_F(IPhone, IsReadIntoAReport) {
    const DeviceReport report = read();
    EXPECT_EQ(report.model, "iPhone 13");
    EXPECT_EQ(report.storage, "128 GB");
    EXPECT_EQ(report.batteryHealth, 78);
    // FQ3C2 and the region LL/A are joined to one sales model, and its F leads to the refurbished
    // type. The phone gives no second IMEI, so that row must be missing. Capacity appears twice
    // because 127,999,995,904 bytes are 128 GB in thousands and 119 GB in units of 2^30.
    const std::vector<std::array<const char*, 3>> rows{
        {"Device", "iOS version", "iOS 18.3.1 (22D72) | info"},
        {"Device", "Sales model", "FQ3C2LL/A | info"},
        {"Device", "Sales type", "Refurbished by Apple | attention"},
        {"Device", "IMEI 2", ""},
        {"Battery", "Charge cycles", "1001 | attention"},
        {"Battery", "Temperature", "45.0 °C | normal"},
        {"Battery", "Charge level", "64% (charging) | info"},
        {"Storage", "Capacity", "128 GB (119 GB) | info"},
        {"Storage", "Free space", "41.2 GB (35%) | normal"},
        {"Activation and security", "Activation", "Activated | normal"},
        {"Activation and security", "Find My (Activation Lock)",
         "On · ask customer to sign out before sale/repair | attention"},
        {"Activation and security", "Passcode set", "Yes | info"}};
    for (const auto& [section, label, expected] : rows)
        EXPECT_EQ(row(report, section, label), expected) << label;
}

TEST_F(IPhone, ThatTellsLittleIsStillReported) {
    // Without their files these three queries fail with exit code 255, as if the phone refused
    // them.
    for (const char* file : {"com.apple.disk_usage", "com.apple.fmip", "com.apple.mobile.battery"})
        QFile::remove(tools.path(file));
    // An unknown product type is shown in brackets after the device class instead of a model name.
    tools.file("device", Apple::plist("<key>ProductType</key><string>iPhone19,1</string>"
                                      "<key>DeviceClass</key><string>iPhone</string>"));
    // The first battery source is cut off and can't be read, so the 3 cycles must come from
    // GasGauge. Its design capacity of 0 can't be divided by, and the health is given as not
    // reported.
    tools.file("AppleSmartBattery", "half an ans<");
    tools.file("GasGauge", Apple::plist("<key>GasGauge</key><dict><key>CycleCount</key><integer>3</integer>"
                                        "<key>DesignCapacity</key><integer>0</integer></dict>"));
    const DeviceReport report = read();
    EXPECT_EQ(report.model, "iPhone (iPhone19,1)");
    EXPECT_EQ(row(report, "Battery", "Battery health"), "Not reported by this device | unknown");
    EXPECT_EQ(row(report, "Battery", "Charge cycles"), "3 | normal");
    EXPECT_EQ(row(report, "Storage", "Capacity"), "Unknown | info");
    EXPECT_EQ(row(report, "Activation and security", "Find My (Activation Lock)"),
              "Could not read · check Settings | unknown");
    EXPECT_EQ(row(report, "Activation and security", "Passcode set"), "Unknown | info");
}

TEST_F(IPhone, ThatLeavesGivesNoReport) {
    // The redirection empties the list of phones before the tool fails, so the phone has also left
    // the list when the reader gets the error.
    tools.program("idevicediagnostics", "> udids; echo 'No device found.' >&2; exit 1");
    EXPECT_THROW(read(), ShownError);
}

} // namespace
