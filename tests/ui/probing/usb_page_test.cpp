#include "probing/phones.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/kit/text.h"
#include "ui/probing/device_probe_page.h"
#include "ui/probing/usb_page.h"
#include "ui/shop/open.h"

#include <QDir>
#include <QElapsedTimer>
#include <QStandardPaths>
#include <gmock/gmock.h>

namespace {

class PhonesOnCables : public ScreenTest {
protected:
    PhonesOnCables() {
        openJobPage = [this](const QString& job, JobTab) { opened = job; };
    }
    ~PhonesOnCables() override { openJobPage = nullptr; }

    QString opened;
    FakeTools tools;
    AndroidPhone android{tools};
    Apple iPhone{tools};
};

TEST_F(PhonesOnCables, AreReadAndBecomeAJob) {
    shop.addCustomer("Mette Holm");
    User& user = open(view<UsbPage>());
    user.waitToSee("Mette’s iPhone");
    user.waitToSee("Galaxy S21");
    expectEveryoneCanUse(*window);
    user.click("Read device");
    user.waitToSee("4 items need attention");
    expectEveryoneCanUse(*window);
    user.screenshot("report");

    user.click("Mainboard: Check Settings › General › About › Parts and Service History");
    user.click("Unknown or non-genuine part");
    user.waitToSee("1 problem found");

    user.click("Create a job from this report");
    user.type("Mette");
    user.press(Qt::Key_Return);
    user.screenshot("job");
    user.click("Create job");
    user.waitFor([&] { return !opened.isEmpty(); });
    ASSERT_EQ(shop->jobs.size(), 1u);
    EXPECT_EQ(opened, shop->jobs.front()->id);
    const auto isBroken = [](const CheckResult& check) {
        return check.detail == "Unknown or non-genuine part";
    };
    EXPECT_TRUE(std::ranges::any_of(shop->jobs.front()->checks, isBroken));

    user.click("Save PDF + image");
    user.waitToSee("Saved 2 files to the Reports folder");
}

TEST_F(PhonesOnCables, ComeAndGo) {
    tools.file("devices", "List of devices attached\n");
    tools.file("udids", "");
    User& user = open(view<UsbPage>());
    user.waitToSee("Plug in a phone with a data cable.");
    QElapsedTimer watch;
    watch.start();
    tools.file("devices", "List of devices attached\nR5CR1234ABC device model:Galaxy_S21\n");
    user.waitToSee("Galaxy S21");
    EXPECT_LT(watch.elapsed(), 15'000);
    tools.file("gone", "");
    user.click("Read device");
    user.waitToSee("Could not read the phone. Check that USB debugging is allowed.");
    user.waitToSee("Read device");
}

TEST_F(PhonesOnCables, AreLeftAloneWhenThePageGoes) {
    User& user = open(view<UsbPage>());
    user.waitToSee("Mette’s iPhone");
    tools.program("ideviceinfo", "echo $$ > pid; exec sleep 300");
    user.click("Read device");
    user.waitFor([&] { return tools.isRunning(); });
    open(text("Another page"));
    EXPECT_TRUE(eventually([&] { return !tools.isRunning(); }));
    settle();
}

TEST_F(PhonesOnCables, AreNamedWithTheToolThatIsMissing) {
    QFile::remove(tools.path("idevice_id"));
    User& user = open(view<UsbPage>());
    user.waitToSee("idevice_id was not found.");
    user.waitToSee("Galaxy S21");
}

TEST_F(PhonesOnCables, AreProbedAndTheFileSaved) {
    User& user = open(view<UsbPage>());
    user.waitToSee("Galaxy S21");
    startFlow(probePhone({"Android", "R5CR1234ABC", "Galaxy S21", "ready", {}}));
    user.click("probe-start");
    user.waitToSee("8 of 10 commands answered.");
    user.click("probe-save");
    user.waitToSee("Saved to ");
    user.screenshot("probe");
}

} // namespace
