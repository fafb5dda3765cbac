/*
 * Lists what the device checks can find out on each platform, below a line naming the system this
 * copy was built for. It is a plain function without a view class, as nothing here can be edited
 * and no state is kept. The system name is fixed when the program is compiled.
 */
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"

#ifdef Q_OS_MACOS
constexpr char platform[] = "macOS";
#else
constexpr char platform[] = "Linux";
#endif

// What the checks can find out about each kind of device.
Element platformPanel() {
    // Built anew on each call, so the texts come out in the language in use at that time. System
    // names stay untranslated, while "Any device" goes through tr.
    const std::pair<QString, QString> capabilities[] = {
        {"Windows", tr("Deep scan via PowerShell (drives, battery wear, security, updates, drivers). Admin "
                       "rights add BitLocker status.")},
        {"macOS", tr("Deep scan via system tools (SMART, battery, memory pressure, thermal, FileVault, "
                     "Gatekeeper, SIP).")},
        {"Android", tr("Battery condition and temperature, storage, RAM, security patch, lock screen, root "
                       "indicators.")},
        {"iOS / iPadOS",
         tr("Storage, RAM, thermal state, passcode, jailbreak indicators. Battery health must "
            "be read in Settings.")},
        {tr("Any device"),
         tr("Manual checklist per device type, screen and touch tests, repair templates, PDF reports.")},
    };
    // The fixed width of the first text lines up the descriptions as a second column.
    const auto line = [](const auto& one) {
        return row({text(one.first).weight(theme::semibold).width(100),
                    text(one.second).font(12.5).color(theme::secondary).grow()})
            .across(Across::start);
    };
    return settingsPanel(
        tr("Platform capabilities"),
        {text(tr("This copy is running on {platform}.", {{"platform", platform}})).weight(theme::semibold),
         column(each(capabilities, line)).gap(10)});
}
