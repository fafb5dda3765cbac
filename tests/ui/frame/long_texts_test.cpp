#include "data/edit.h"
#include "support/screen_test.h"
#include "ui/assistant/ask_dialog.h"
#include "ui/checkin/check_in.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/device_dialog.h"
#include "ui/frame/root.h"
#include "ui/job/lines_card.h"
#include "ui/job/money_tab.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"
#include "ui/kit/theme.h"
#include "ui/reports/reports_page.h"
#include "ui/shop/open.h"
#include "ui/shop/ui_prefs.h"

#include "ui/shared/signature.h"

// Other languages need up to 40 % more room than English. What the shop itself wrote is short here, so that
// whatever is cut is a text of the program.
struct Sight {
    const char* name;
    QSize window;
    double textScale = 1;
};
class LongTextsTest : public ScreenTest, public testing::WithParamInterface<Sight> {
protected:
    LongTextsTest() {
        uiPrefs().load(shop.path(""));
        L10n::installLonger("pl");
        L10n::use("pl");
        theme::setTextScale(GetParam().textScale);
        shop->settings.setupDone = true;
        shop->settings.businessName = "Fix";
        shop->settings.timeClock = true;
        for (const MessageKind kind : allOf<MessageKind>())
            shop->settings.messageTemplates[QString::fromUtf8(nameOf(kind))] = "Hi";
        const Ref<Customer> customer = shop.addCustomer("Ida");
        const Ref<Device> device = shop.addDevice(customer, DeviceType::audio);
        for (const JobStatus status : {JobStatus::intake, JobStatus::awaitingApproval, JobStatus::ready}) {
            const Ref<Job> job = shop->createJob(customer->id, device->id, "", "Bo");
            edit([&](AppStore& now) {
                now.change(job).promisedAt = shop.now;
                now.setStatus(job, status);
            });
        }
    }
    ~LongTextsTest() override {
        L10n::use("en");
        theme::setTextScale(1);
    }

    void expectNothingCut(const QString& where) {
        user->screenshot(where);
        EXPECT_EQ(user->cutTexts().join(" | ").toStdString(), "") << where.toStdString();
    }
};

TEST_P(LongTextsTest, fitOnTheMainScreens) {
    User& user = open(view<Root>(), GetParam().window);
    const QString job = store->jobs.back()->number;
    user.press(QKeySequence("Ctrl+2"));
    expectNothingCut("jobs");
    user.click(job);
    expectNothingCut("job");
    user.press(Qt::Key_Escape);
    for (const char* arrangement : {"Board", "Schedule"}) {
        user.click(tr(arrangement));
        expectNothingCut(arrangement);
    }
    if (user.find("shell-toolbar")) {
        user.press(QKeySequence("Ctrl+,"));
    } else {
        user.click(tr("More"));
        expectNothingCut("drawer");
        user.click("sidebar-page-5");
    }
    expectNothingCut("settings");
    for (int group = 0; group < 10; ++group) {
        if (!user.find(QString("settings-group-%1").arg(group))) continue;
        user.click(QString("settings-group-%1").arg(group));
        expectNothingCut(QString("settings %1").arg(group));
        if (!user.find("shell-toolbar")) user.press(Qt::Key_Escape);
    }
}

TEST_P(LongTextsTest, fitAroundTheFigures) {
    open(view<ReportsPage>(), GetParam().window);
    expectNothingCut("reports");
    startFlow(showAskDialog());
    settle();
    expectNothingCut("questions");
}

TEST_P(LongTextsTest, fitWhereThingsAreTyped) {
    User& user = open(space(1), GetParam().window);
    const auto opened = [&](const QString& what, auto flow) {
        startFlow(kept(flow));
        settle();
        expectNothingCut(what);
        user.press(Qt::Key_Escape);
    };
    opened("customer", []() -> Task<> { co_await showCustomerDialog(); });
    opened("device", []() -> Task<> { co_await showDeviceDialog({}); });
    opened("signature", []() -> Task<> { co_await captureSignature({tr("Customer signature"), "Yes"}); });
    opened("check-in", []() -> Task<> { co_await showCheckIn(); });
}

TEST_P(LongTextsTest, fitWhereARepairBecomesMoney) {
    const QString id = shop->jobs.front()->id;
    shop->addLine(shop->job(id), {.description = "Part", .qty = 1, .unitPrice = 100, .unitCost = 120});
    open(scroll(column({linesCard(id)})), GetParam().window);
    expectNothingCut("lines");
    open(moneyTab(id), GetParam().window);
    expectNothingCut("money");
    startFlow(takePayment(id, {}));
    settle();
    expectNothingCut("payment");
    user->press(Qt::Key_Escape);
    startFlow(kept([]() -> Task<> { co_await editLine({}); }));
    settle();
    expectNothingCut("line");
    user->press(Qt::Key_Escape);
    shop->issueInvoice(shop->job(id));
    shop->addPayment(shop->job(id), {.amount = 20});
    settle();
    expectNothingCut("money, invoiced");
}

TEST_P(LongTextsTest, fitInANewShop) {
    shop->settings.setupDone = false;
    open(view<Root>(), GetParam().window);
    expectNothingCut("set-up");
}

INSTANTIATE_TEST_SUITE_P(Texts, LongTextsTest,
                         testing::Values(Sight{"wide", {1440, 900}}, Sight{"narrow", {800, 600}},
                                         Sight{"larger", {1000, 700}, 1.15}),
                         [](const auto& sight) { return std::string(sight.param.name); });
