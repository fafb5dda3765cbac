#include "data/checklists.h"
#include "models/health_score.h"
#include "probing/fake_tools.h"
#include "probing/mac_probe.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/job/diagnose_tab.h"
#include "ui/job/screen_tests.h"

namespace {

struct DiagnoseTab : ScreenTest {
    DiagnoseTab() {
        DiagnosticsEngine::available = true;
        Device phone{.customerId = shop.addCustomer("Mette Holm")->id,
                     .type = DeviceType::phone,
                     .brand = "Apple",
                     .model = "iPhone 13",
                     .serial = "F4XQ7K2LM9",
                     .os = DeviceOs::ios,
                     .osVersion = "18.3"};
        const Ref<Device> device = shop->upsertDevice(phone);
        id = shop->createJob(device->customerId, device->id, "Broken glass")->id;
    }
    Ref<Job> job() { return shop->job(id); }
    const CheckResult& check(const QString& label) {
        for (const CheckResult& one : job()->checks)
            if (one.label.startsWith(label)) return one;
        throw std::runtime_error("no check " + label.toStdString());
    }
    void answer(const QString& label, CheckStatus status, const QString& detail = {}) {
        for (CheckResult& one : shop.change(job()).checks)
            if (one.label.startsWith(label)) one.status = status, one.detail = detail;
    }
    QString id;
};

} // namespace

TEST_F(DiagnoseTab, ChecksAreAnsweredFilteredAndExplained) {
    answer("Powers on", CheckStatus::pass);
    answer("Display", CheckStatus::fail, "Glass broken at the top right, picture intact");
    answer("Battery health", CheckStatus::warn, "71%, has begun to swell");
    User& user = open(diagnoseTab(id));
    expectEveryoneCanUse(*window);
    user.screenshot("diagnose");
    resize({800, 600});
    user.screenshot("diagnose-narrow");
    resize({1440, 900});

    user.click("Problems (2)");
    user.waitUntilGone("Powers on and boots");
    user.click("Battery health (record % from Settings): 71%, has begun to swell");
    user.fill("Details / measurement", "70% ");
    user.click("Save");
    user.waitToSee("70%");
    EXPECT_EQ(check("Battery health").detail, "70%");

    user.click("All");
    user.click("More");
    user.click("Mark untested as Pass");
    user.waitToSee("Undo");
    EXPECT_EQ(HealthScore::evaluate(job()->checks).untested, 0);
    answer("Wi-Fi", CheckStatus::fail); // meanwhile, on another computer
    user.click("Undo");
    EXPECT_EQ(check("Wi-Fi").status, CheckStatus::fail);
    EXPECT_EQ(check("Bluetooth").status, CheckStatus::notTested);
}

TEST_F(DiagnoseTab, AnOwnCheckIsAddedRemovedAndBroughtBack) {
    User& user = open(diagnoseTab(id));
    user.click("More");
    user.click("Custom check");
    user.type(" Smell of smoke ");
    user.click("Add");
    user.waitToSee("Smell of smoke");
    user.click("Smell of smoke");
    user.click("Remove");
    user.waitToSee("Removed Smell of smoke");
    EXPECT_FALSE(job()->checks.last().isCustom());
    user.click("Undo");
    EXPECT_EQ(job()->checks.last().label, "Smell of smoke");
}

TEST_F(DiagnoseTab, FindingsAreKeptAsTypedAndFollowOtherComputers) {
    User& user = open(diagnoseTab(id));
    user.fill("findings", "The glass is broken");
    EXPECT_EQ(job()->findings, "The glass is broken");
    shop.change(job()).technician = "Bo";
    shop->changed();
    user.type(", the battery too");
    EXPECT_EQ(job()->findings, "The glass is broken, the battery too");
    EXPECT_EQ(job()->technician, "Bo");
}

TEST_F(DiagnoseTab, AChecklistIsReloadedWithoutAQuestionUnlessResultsWouldGo) {
    answer("Powers on", CheckStatus::pass);
    User& user = open(diagnoseTab(id));
    user.click("More");
    user.click("Reload phone checklist");
    EXPECT_EQ(check("Powers on").status, CheckStatus::pass);

    shop.change(shop->device(job()->deviceId)).type = DeviceType::turntable;
    shop->changed();
    user.click("More");
    user.click("Reload turntable checklist");
    user.waitToSee("Reload the checklist?");
    EXPECT_EQ(check("Powers on").status, CheckStatus::pass);
    user.click("Reload");
    user.waitUntilGone("Reload the checklist?");
    EXPECT_EQ(job()->checks.size(), checklistFor(DeviceType::turntable).size());
}

TEST_F(DiagnoseTab, AScanThatFailsLeavesTheJobAsItWas) {
    FakeTools none;
    User& user = open(diagnoseTab(id));
    user.click("Scan this macOS device");
    user.waitToSee("Scan this macOS device?");
    user.click("Run scan");
    user.waitFor([&] { return user.texts().join('\n').contains("Scan failed: "); });
    EXPECT_FALSE(job()->scannedAt);
    EXPECT_EQ(job()->status, JobStatus::intake);
}

TEST_F(DiagnoseTab, TheScreenTestsAnswerTheirChecks) {
    User& user = open(diagnoseTab(id));
    user.click("Screen test");
    for (const char* color : {"White", "Black", "Red", "Green", "Blue", "Grey"}) {
        user.waitFor([&] { return user.texts().join('\n').contains(color); }, color);
        user.clickAt({300, 300});
    }
    user.click("Attention");
    user.waitUntilGone("Display result");
    EXPECT_EQ(check("Display").status, CheckStatus::warn);
    EXPECT_EQ(check("Display").detail, "Colour test (white/black/RGB/grey) attention");

    user.click("Touch test");
    user.click("Mark failed");
    user.waitUntilGone("Mark failed");
    EXPECT_EQ(check("Touchscreen").status, CheckStatus::fail);
    EXPECT_EQ(check("Touchscreen").detail, "Touch grid test failed");
}
