#include "data/demo_data.h"
#include "data/edit.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/shell.h"
#include "ui/shop/open.h"
#include "ui/shop/ui_prefs.h"

using namespace std::chrono_literals;

namespace {

// The program as it stands in the morning.
class TodayPageTest : public ScreenTest {
protected:
    TodayPageTest() { uiPrefs().load(shop.path("")); }
    ~TodayPageTest() override { collectJob = nullptr, writeMessage = nullptr; }

    Ref<Job> addJob(const QString& customer, JobStatus status) {
        const Ref<Customer> owner = shop.addCustomer(customer);
        const auto job = shop->createJob(owner->id, shop.addDevice(owner, DeviceType::phone)->id, "Broken");
        shop.change(job).status = status;
        return shop->stored(job);
    }
    User& open(QSize size = {1440, 900}) {
        ScreenTest::open(view<Shell>(), size);
        openPage(todayPage);
        settle();
        return *user;
    }
};

} // namespace

TEST_F(TodayPageTest, everybodyCanUseEachViewInABusyShop) {
    loadDemoData(*shop);
    writeMessage = [](QString, MessageKind) -> Task<> { co_return; };
    collectJob = [](QString) -> Task<> { co_return; };
    User& user = open();
    for (const char* view : {"Bench", "Counter", "Owner"}) {
        user.click(view);
        user.screenshot(QString("today-") + view);
        expectEveryoneCanUse(*window);
        resize({800, 600});
        user.screenshot(QString("today-narrow-") + view);
        EXPECT_EQ(user.cutTexts(), QStringList());
        resize({1440, 2600});
        user.screenshot(QString("today-whole-") + view);
        resize({1440, 900});
    }
}
