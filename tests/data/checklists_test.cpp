/*
 * Checks the built-in checklists of the device types and which repair templates are offered for
 * which type. Most tests compare the keys of the checks, in list order, because a key is what
 * links an answer in a stored job to its check.
 */
#include "data/checklists.h"
#include "data/repair_templates.h"

#include <QSet>
#include <gmock/gmock.h>

namespace {

QStringList keysOf(DeviceType type) {
    QStringList keys;
    for (const CheckResult& check : checklistFor(type)) keys << check.key;
    return keys;
}

TEST(Checklists, EachTypeHasUnansweredChecksWithKeysOfTheirOwn) {
    for (const DeviceType type : allOf<DeviceType>()) {
        const QStringList keys = keysOf(type);
        // A set drops duplicates, so equal sizes mean that no key occurs twice within the type.
        EXPECT_EQ(QSet(keys.begin(), keys.end()).size(), keys.size()) << nameOf(type);
        EXPECT_FALSE(keys.isEmpty());
        for (const CheckResult& check : checklistFor(type))
            EXPECT_TRUE(check.status == CheckStatus::notTested && !check.automated && !check.isCustom());
    }
}

TEST(Checklists, KeysAreThoseThatStoredJobsHold) {
    // Written out in full, so a change to how keys are made fails here before stored answers lose
    // their checks.
    EXPECT_TRUE(keysOf(DeviceType::turntable).contains("m.drive.speed_33_45_within_spec_record"));
    EXPECT_TRUE(keysOf(DeviceType::laptop).contains("m.audio_video.speakers"));
    EXPECT_TRUE(keysOf(DeviceType::phone).contains("m.audio.microphone_s"));
}

TEST(Checklists, ATabletLacksWhatOnlyPhonesHave) {
    QStringList phone = keysOf(DeviceType::phone);
    EXPECT_EQ(phone.size(), 23);
    for (const char* key : {"m.audio.earpiece_speaker", "m.controls.vibration_motor",
                            "m.connectivity.cellular_sim", "m.sensors.proximity_and_ambient_light"})
        EXPECT_TRUE(phone.removeOne(key)) << key;
    // After removing four of the 23, the other 19 must be the same and in the same order, since
    // comparing lists respects order.
    EXPECT_EQ(keysOf(DeviceType::tablet), phone);
}

TEST(RepairTemplates, AreOfferedForTheirDevices) {
    const auto offeredFor = [](DeviceType type) {
        QStringList names;
        for (const RepairTemplate& repair : repairTemplates())
            if (repair.appliesTo(type)) names << repair.name;
        return names;
    };
    EXPECT_EQ(offeredFor(DeviceType::other), QStringList({"Diagnostics only", "Custom repair"}));
    // The order is that of repairTemplates(), with the special one between the two that fit other
    // devices too.
    EXPECT_EQ(offeredFor(DeviceType::turntable),
              QStringList({"Diagnostics only", "Turntable service", "Custom repair"}));
}

} // namespace
