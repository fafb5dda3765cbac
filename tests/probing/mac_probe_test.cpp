#include "fake_tools.h"
#include "models/health_score.h"
#include "probing/mac_probe.h"
#include "support/wait.h"

#include <gmock/gmock.h>

namespace {

class Mac : public testing::Test {
protected:
    Mac() {
        tools.program("system_profiler", "cat profile");
        tools.program("sw_vers", "[ $1 = -productVersion ] && echo 15.3.1 || echo 24D70");
        tools.program("sysctl", "echo '{ sec = 1771408800, usec = 12 } Wed Feb 18 11:00:00 2026'");
        tools.program("fdesetup", "echo 'FileVault is On.'");
        tools.program("socketfilterfw", "echo 'Firewall is disabled. (State = 0)'");
        tools.program("spctl", "echo 'assessments enabled' >&2");
        tools.program("csrutil",
                      "printf 'System Integrity Protection status: unknown (Custom Configuration).\\n\\n"
                      "Configuration:\\n\\tKext Signing: enabled\\n'");
        tools.program("memory_pressure", "echo 'System-wide memory free percentage: 9%'");
        tools.program(
            "pmset",
            "printf 'Note: No thermal warning level has been recorded\\n\tCPU_Speed_Limit \t= 70\\n'");
        tools.file("profile",
                   R"({"SPHardwareDataType": [{"machine_name": "MacBook Air", "machine_model": "Mac14,2",
            "chip_type": "Apple M2", "physical_memory": "16 GB", "serial_number": "C02XYZ"}],
          "SPPowerDataType": [{"sppower_battery_charge_info": {"sppower_battery_state_of_charge": 64},
            "sppower_battery_health_info": {"sppower_battery_cycle_count": 321, "sppower_battery_health": "Good",
              "sppower_battery_health_maximum_capacity": "72%"}}],
          "SPStorageDataType": [
            {"mount_point": "/", "size_in_bytes": 1, "free_space_in_bytes": 1,
             "physical_drive": {"device_name": "APPLE SSD", "is_internal_disk": "yes", "medium_type": "ssd", "smart_status": "Verified"}},
            {"mount_point": "/System/Volumes/Data", "size_in_bytes": 500000000000, "free_space_in_bytes": 60000000000,
             "physical_drive": {"device_name": "APPLE SSD", "smart_status": "Verified"}},
            {"mount_point": "/Volumes/Old", "physical_drive": {"media_name": "Old disk", "smart_status": "Failing"}}]})");
    }
    static QString row(const ScanResult& scan, const QString& key) {
        for (const CheckResult& check : scan.checks)
            if (check.key == key)
                return check.detail + " | " + QString::fromLatin1(nameOf(check.status).data());
        return {};
    }

    FakeTools tools;
    ClockOverride clock{[] { return Time::local(2026, 3, 5, 10); }};
};

TEST_F(Mac, TellsAboutItself) {
    const ScanResult scan = finished(DiagnosticsEngine::scanThisDevice());
    EXPECT_EQ(scan.profile.value(u"model"), "MacBook Air (Mac14,2)");
    EXPECT_EQ(scan.profile.value(u"osVersion"), "macOS 15.3.1 (24D70)");
    const std::vector<std::pair<const char*, const char*>> rows{
        {"a.hardware", "MacBook Air · Mac14,2 · Apple M2 · 16 GB | info"},
        {"a.uptime", "Up 14 day(s) | pass"},
        {"a.memory", "9% memory free of 16 GB | warn"},
        {"a.battery", "72% of design capacity · charge 64% · 321 cycles · condition: Good · replacement "
                      "recommended | warn"},
        {"a.vol_root", "55.9 GB free of 466 GB (12%) | warn"},
        {"a.disk0", "Internal ssd · SMART Verified | pass"},
        {"a.disk1", "External · SMART Failing | fail"},
        {"a.encryption", "FileVault on | pass"},
        {"a.firewall", "Application firewall off | warn"},
        {"a.gatekeeper", "App verification enabled | pass"},
        {"a.sip", "Disabled | warn"},
        {"a.thermal", "CPU limited to 70% · check fans and dust | warn"}};
    for (const auto& [key, expected] : rows) EXPECT_EQ(row(scan, key), expected) << key;
    EXPECT_EQ(scan.checks.last().key, "a.network");
    EXPECT_LE(HealthScore::evaluate(scan.checks).score, 40);
}

TEST_F(Mac, WithoutItsProfilerStillTellsTheRest) {
    tools.file("profile", "{\"SPHardwareDataType\": [");
    const ScanResult scan = finished(DiagnosticsEngine::scanThisDevice());
    EXPECT_EQ(scan.profile.size(), 3);
    EXPECT_EQ(row(scan, "a.hardware"), "");
    EXPECT_EQ(row(scan, "a.memory"), "9% memory free | warn");

    tools.file("profile", "");
    tools.program("sw_vers", "exit 1");
    EXPECT_THROW(finished(DiagnosticsEngine::scanThisDevice()), DiagnosticsException);
}

} // namespace
