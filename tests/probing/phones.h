/*
 * Sets up scripted command line tools and the answer files they print, so that readers and probes
 * can be tested without a phone. Each constructor installs its scripts in the FakeTools it is
 * given and then writes the files. The scripts read those files when they are called, so a test
 * can change, empty or remove one after construction and the next call answers differently.
 */
#pragma once

#include "fake_tools.h"

#include <map>

// Phones on the fake tools' cable, which answer like real ones. A test changes a file to change an answer.

// A Samsung phone that answers to R5CR1234ABC.
class AndroidPhone {
public:
    // Only a reference is kept, so the FakeTools must outlive the phone; a fixture has to declare
    // it first.
    explicit AndroidPhone(FakeTools& tools)
        : tools(tools) {
        // The order of the checks matters. The device list is answered even when the phone is
        // gone, while everything addressed to the phone fails once the file gone exists. If a test
        // creates leaves, the memory answer is still given and then gone is made, so the phone
        // drops out in the middle of a reading. The charge_full_design pattern must stand before
        // charge_full, which would match it too. The two capacities give 3,120,000 / 4,000,000 =
        // 78%.
        tools.program("adb", R"(
            [ "$1 $2" = "devices -l" ] && exec cat devices
            [ -e gone ] && { echo "error: device '$2' not found" >&2; exit 1; }
            [ "$3" = get-state ] && exec echo device
            [ "$3" = logcat ] && exec cat log
            case "$4" in
                getprop) cat properties ;;
                "dumpsys battery") cat battery ;;
                "df -k /data") cat storage ;;
                "cat /proc/meminfo") cat memory; [ ! -e leaves ] || touch gone ;;
                "which su") cat su ;;
                *cycle_count*) cat cycles ;;
                *charge_full_design*) echo 4000000 ;;
                *charge_full*) echo 3120000 ;;
                "dumpsys sensorservice") cat sensors ;;
                *) echo "cmd: Can't find service" >&2; exit 20 ;;
            esac)");
        // The list mixes what a parser has to cope with: daemon messages before the heading, one
        // row with a Windows line end, and phones that are unauthorized, in recovery or without
        // permissions. The battery temperature is in tenths of a degree, so 451 is 45.1 °C.
        // Storage and memory are in KiB: 10,000,000 free is 9.5 GB and 10% of the whole, and
        // 7,623,456 is 7.3 GB. The file cycles is empty, which leaves the 412 in the battery
        // answer as the count.
        const std::map<QString, QByteArray> answers{
            {"devices",
             "* daemon not running; starting now at tcp:5037\n* daemon started successfully\n"
             "List of devices attached\n"
             "R5CR1234ABC            device usb:1-2 product:o1sxeea model:Galaxy_S21 device:o1s "
             "transport_id:1\n"
             "0123456789ABCDEF       unauthorized usb:1-3 transport_id:2\r\n"
             "emulator-5554          recovery\n"
             "????????????           no permissions (missing udev rules?); see [http://...] usb:1-4\n\n"},
            {"properties",
             "[ro.product.brand]: [samsung]\r\n[ro.product.model]: [SM-G991B]\r\n"
             "[ro.product.marketname]: [Galaxy S21 5G]\r\n[ro.serialno]: [R5CR1234ABC]\r\n"
             "[ro.build.version.release]: [14]\r\n[ro.build.version.sdk]: [34]\r\n"
             "[ro.build.version.security_patch]: [2025-09-06]\r\n[ro.build.tags]: [release-keys]\r\n"
             "[ro.boot.verifiedbootstate]: [orange]\r\n[ro.build.characteristics]: [phone]\r\n"},
            {"battery",
             "Current Battery Service state:\n  AC powered: false\n  status: 2\n  health: 2\n  level: 85\n"
             "  temperature: 451\n  technology: Li-ion\n  Charge cycles: 412\n"},
            {"storage", "Filesystem     1K-blocks     Used Available Use% Mounted on\n"
                        "/dev/block/dm-45 100000000 90000000  10000000  90% /data\n"},
            {"memory", "MemTotal:        7623456 kB\nMemFree:          212345 kB\n"},
            {"su", "/system/bin/sh: which: not found\n"},
            {"cycles", ""},
            {"log", "05-01 12:00:01 I wpa: joined network \"Fjordly\"\n"},
            {"sensors", "Sensor List:\n0x1) accelerometer\nActive sensors:\n1\n2\n"},
        };
        for (const auto& [name, text] : answers) tools.file(name, text);
    }

    FakeTools& tools;
};

// An iPhone.
class Apple {
public:
    static constexpr auto udid = "00008110-000A4C2E1A38801E";

    explicit Apple(FakeTools& tools)
        : tools(tools) {
        // With -l it lists the phones; any other call gets the name of the phone.
        tools.program("idevice_id", R"([ "$1" = -l ] && exec cat udids; echo "Mette’s iPhone")");
        // The third argument, validate or pair, is also the name of the file to print. The script
        // ends with 0 even when that file holds an error, so success has to be read from the text.
        tools.program("idevicepair", R"(cat "$3")");
        // A query with -q in third place reads the file named after its domain, and one without
        // reads device. Removing a file therefore makes that domain fail with exit code 255.
        tools.program("ideviceinfo", R"(
            [ "$3" = -q ] && name=$4 || name=device
            [ -e "$name" ] || { echo "ERROR: Could not connect to lockdownd, error code -21" >&2; exit 255; }
            cat "$name")");
        tools.program("idevicediagnostics", R"(exec cat "$4")");
        // The log stays open after its first line, as a live log does, so whoever reads it has to
        // stop it.
        tools.program("idevicesyslog", "echo 'May  1 12:00:01 Mettes-iPhone kernel: hello'; exec sleep 60");

        // The same phone stands here twice and another is reachable by network, but the list of
        // phones is expected to show one.
        tools.file("udids",
                   QByteArray(udid) + "\n" + udid + "\n11112222333344445555666677778888aaaabbbb (Network)\n");
        tools.file("validate", "SUCCESS: Validated pairing with device " + QByteArray(udid) + "\n");
        tools.file(
            "pair",
            "ERROR: Please accept the trust dialog on the screen of device X, then attempt to pair again.\n");
        tools.file(
            "device",
            plist("<key>ActivationState</key><string>Activated</string>"
                  "<key>BasebandVersion</key><string>4.30.01</string>"
                  "<key>BuildVersion</key><string>22D72</string><key>DeviceClass</key><string>iPhone</string>"
                  "<key>DeviceName</key><string>Mette’s iPhone</string>"
                  "<key>InternationalMobileEquipmentIdentity</key><string>350000000000006</string>"
                  "<key>ModelNumber</key><string>FQ3C2</string><key>PasswordProtected</key><true/>"
                  "<key>ProductType</key><string>iPhone14,5</string>"
                  "<key>ProductVersion</key><string>18.3.1</string><key>RegionInfo</key><string>LL/A</string>"
                  "<key>SerialNumber</key><string>F4XQ7K2LM9</string>"));
        // In units of 2^30 bytes these are 41.2 free of 119.2, or 35%; counted in thousands the
        // capacity is 128 GB.
        tools.file("com.apple.disk_usage",
                   plist("<key>TotalDataAvailable</key><integer>44238000000</integer>"
                         "<key>TotalDiskCapacity</key><integer>127999995904</integer>"));
        tools.file("com.apple.mobile.battery", plist("<key>BatteryCurrentCapacity</key><integer>64</integer>"
                                                     "<key>BatteryIsCharging</key><true/>"));
        tools.file("com.apple.fmip", plist("<key>IsAssociated</key><true/>"));
        // 2517 / 3227 gives a battery health of 78%. The temperature is in hundredths of a degree,
        // so 4500 is 45.0 °C, unlike the tenths of the Android phone.
        tools.file("AppleSmartBattery",
                   plist("<key>IORegistry</key><dict><key>CycleCount</key><integer>1001</integer>"
                         "<key>DesignCapacity</key><integer>3227</integer><key>NominalChargeCapacity</key>"
                         "<integer>2517</integer><key>Temperature</key><integer>4500</integer></dict>"));
    }

    // The entries go in as they are, without escaping, so callers must pass well-formed XML and
    // can also pass a broken piece on purpose.
    static QByteArray plist(const QByteArray& entries) {
        return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!DOCTYPE plist PUBLIC \"-//Apple//DTD PLIST "
               "1.0//EN\" "
               "\"http://www.apple.com/DTDs/PropertyList-1.0.dtd\">\n<plist version=\"1.0\">\n<dict>" +
               entries + "</dict>\n</plist>\n";
    }

    FakeTools& tools;
};
