#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/job/repair_tab.h"

namespace {

struct RepairTab : ScreenTest {
    RepairTab() {
        Device phone{.customerId = shop.addCustomer("Mette Holm")->id,
                     .type = DeviceType::phone,
                     .brand = "Apple",
                     .model = "iPhone 13",
                     .os = DeviceOs::ios};
        device = shop->upsertDevice(phone)->id;
        id = shop->createJob(shop->customers[0]->id, device, "Broken glass")->id;
    }
    Ref<Job> job() { return shop->job(id); }
    QString steps() {
        QStringList all;
        for (const RepairStep& step : job()->steps) all << step.label + (step.done ? "*" : "");
        return all.join(',');
    }
    QString id, device;
};

} // namespace

TEST_F(RepairTab, TemplatesAddTheirStepsOnceAndNameTheRepair) {
    User& user = open(repairTab(id));
    user.waitToSee("Not chosen yet");
    for (const auto& [name, title] : std::initializer_list<std::pair<const char*, const char*>>{
             {"Diagnostics only", "Diagnostics only"},
             {"Screen replacement", "Screen replacement"},
             {"Battery replacement", "Screen replacement + Battery replacement"},
             {"Screen replacement", "Screen replacement + Battery replacement"}}) {
        user.click("Template for phone");
        user.click(name);
        user.click("Add steps");
        EXPECT_EQ(job()->repairTitle, title);
    }
    EXPECT_EQ(user.valueOf("Repair title (shown on report)"), "Screen replacement + Battery replacement");
    EXPECT_EQ(job()->steps.size(), 3 + 8 + 7);
    user.click("Remove damaged display");
    expectEveryoneCanUse(*window);
    user.screenshot("repair");
    resize({800, 600});
    user.screenshot("repair-narrow");
}

TEST_F(RepairTab, StepsAreAddedTickedMovedAndRemoved) {
    User& user = open(repairTab(id));
    for (const char* step : {"Open", "Clean", "Close"}) {
        user.fill("new-step", step);
        user.press(Qt::Key_Return);
    }
    user.click("Clean");
    EXPECT_EQ(steps(), "Open,Clean*,Close");
    user.click("Move");
    user.click("Move down");
    EXPECT_EQ(steps(), "Clean*,Open,Close");
    user.doubleClickSlowly("Remove step: Open");
    EXPECT_EQ(steps(), "Clean*,Close");
    user.click("Undo");
    EXPECT_EQ(steps(), "Clean*,Open,Close");
}
