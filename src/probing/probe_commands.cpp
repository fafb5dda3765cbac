#include "probing/phone_probe.h"

namespace {

QList<ProbeCommand> androidCommands() {
    const auto shell = [](const QString& fileName, const QString& command) {
        return ProbeCommand{fileName, "adb", {"-s", "{id}", "shell", command}};
    };
    QList<ProbeCommand> commands{shell("getprop.txt", "getprop"),
                                 shell("dumpsys-battery.txt", "dumpsys battery")};
    for (const QString& file : {"cycle_count", "charge_full", "charge_full_design"})
        commands += shell("sysfs-battery-" + file + ".txt",
                          "cat /sys/class/power_supply/battery/" + file + " 2>/dev/null");
    commands += shell("df-data.txt", "df -k /data");

    ProbeCommand sensors = shell("dumpsys-sensorservice.txt", "dumpsys sensorservice");
    sensors.maxLines = 600;
    sensors.cutRegex =
        R"(^\s*(Fusion States|Recent Sensor events|Active sensors|Socket Buffer size|Mode :|Sensor Privacy))";
    ProbeCommand display = shell("dumpsys-display.txt", "dumpsys display");
    display.maxLines = 200;
    const ProbeCommand log{"logcat.txt", "adb", {"-s", "{id}", "logcat", "-d", "-t", "200"}, 10, true};
    ProbeCommand tradeIn = shell("tradeinmode.txt", "cmd tradeinmode getstatus");
    tradeIn.timeoutSeconds = 20;
    return commands << sensors << display << log << tradeIn;
}

QList<ProbeCommand> appleCommands() {
    QList<ProbeCommand> commands{{"ideviceinfo.txt", "ideviceinfo", {"-u", "{id}", "-x"}}};
    for (const QString& domain : {"com.apple.disk_usage",
                                  "com.apple.disk_usage.factory",
                                  "com.apple.mobile.battery",
                                  "com.apple.iqagent",
                                  "com.apple.purplebuddy",
                                  "com.apple.PurpleBuddy",
                                  "com.apple.mobile.chaperone",
                                  "com.apple.mobile.third_party_termination",
                                  "com.apple.mobile.lockdownd",
                                  "com.apple.mobile.lockdown_cache",
                                  "com.apple.xcode.developerdomain",
                                  "com.apple.international",
                                  "com.apple.mobile.tethered_sync",
                                  "com.apple.mobile.backup",
                                  "com.apple.mobile.nikita",
                                  "com.apple.mobile.restriction",
                                  "com.apple.mobile.user_preferences",
                                  "com.apple.mobile.sync_data_class",
                                  "com.apple.mobile.software_behavior",
                                  "com.apple.mobile.iTunes.accessories",
                                  "com.apple.mobile.internal",
                                  "com.apple.mobile.wireless_lockdown",
                                  "com.apple.fairplay",
                                  "com.apple.iTunes",
                                  "com.apple.mobile.iTunes",
                                  "com.apple.fmip",
                                  "com.apple.Accessibility"}) {
        // Two domains differ in letter case alone, which file names on a Mac don't.
        const QString second = domain == "com.apple.PurpleBuddy" ? "-2" : "";
        commands.append(
            {"ideviceinfo-" + domain + second + ".txt", "ideviceinfo", {"-u", "{id}", "-q", domain, "-x"}});
    }

    const auto diagnostics = [](const QString& fileName, const QStringList& question,
                                int timeoutSeconds = 40) {
        return ProbeCommand{fileName, "idevicediagnostics", QStringList{"-u", "{id}"} + question,
                            timeoutSeconds};
    };
    commands += diagnostics("diagnostics-All.txt", {"diagnostics", "All"}, 60);
    for (const QString& entry :
         {"AppleSmartBattery", "AppleARMPMUCharger", "AppleCLCD2", "AppleCLCD", "disp0", "backlight",
          "AppleH10CamIn", "AppleH13CamIn", "AppleH16CamIn", "AppleMesaSEPDriver", "ApplePearlSEPDriver"})
        commands += diagnostics("ioregentry-" + entry + ".txt", {"ioregentry", entry});
    commands += diagnostics("ioreg-IODeviceTree.txt", {"ioreg", "IODeviceTree"}, 60);
    commands.append({"syslog.txt", "idevicesyslog", {"-u", "{id}"}, 10, true});
    return commands;
}

} // namespace

const QList<ProbeCommand>& probeCommandsFor(const QString& platform) {
    static const QList<ProbeCommand> android = androidCommands(), apple = appleCommands();
    return platform == "iOS" ? apple : android;
}
