#include "models/format.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/documents/reports.h"
#include "ui/frame/shell.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/open.h"

namespace {

// From the check-in to the last payment, with a mail server that takes the quote.
class WholeRoad : public ScreenTest {
protected:
    WholeRoad() {
        otherReports = &service;
        const auto owner = shop->upsertCustomer({.name = "Mette Holm", .email = "mette@mail.example"});
        const auto device = shop->upsertDevice(
            {.customerId = owner->id, .type = DeviceType::phone, .brand = "Apple", .model = "iPhone 13"});
        id = shop->createJob(owner->id, device->id, "Cracked screen")->id;
        shop.addPart("OLED screen", 950, 4);
        shop.change(shop.addPart("Fitting", 350, 0)).kind = ItemKind::service;
        shop->settings.smtpHost = "mail.example";
        shop->settings.smtpUser = "shop@mail.example";
        shop->settings.smtpPassword = "secret";
        open(view<Shell>());
        settle();
    }
    ~WholeRoad() override {
        otherReports = nullptr;
        focusedJob().set({});
    }
    Ref<Job> job() { return shop->job(id); }

    // Somebody with a mouse, or without one.
    struct Hand {
        std::function<void(const QString& what)> press;
        std::function<void(const QString& entry, int place)> choose; // of the menu that is open
        std::function<void(const QString& item)> pick;               // from the price list
        std::function<void(const QString& field, const QString& text)> fill;
    };
    void walk(const Hand& hand) {
        hand.press("Start diagnosis");
        hand.press("checklist-more");
        hand.choose("Mark untested as Pass", 1);
        EXPECT_TRUE(std::ranges::none_of(
            job()->checks, [](const CheckResult& one) { return one.status == CheckStatus::notTested; }));
        hand.press("Close"); // the offer to undo it
        hand.fill("findings", "Glass and panel broken");
        EXPECT_EQ(job()->findings, "Glass and panel broken");

        hand.press("Repair");
        for (const QString item : {"OLED screen", "Fitting"}) {
            hand.press("Add");
            hand.choose("From price list", 0);
            user->waitToSee("Add from price list");
            hand.pick(item);
            user->waitUntilGone("Add from price list");
        }
        hand.press("Send quote · " + fmtMoney(1300));
        hand.press("Message");
        user->waitToSee("Attach Quote as PDF");
        hand.press("Send email");
        user->waitToSee("Email sent to mette@mail.example");
        EXPECT_EQ(mail.messages.size(), 1);
        hand.press("Customer said yes");
        EXPECT_EQ(job()->status, JobStatus::repairing);

        hand.fill("new-step", "Fit the screen\n");
        hand.press("Fit the screen");
        EXPECT_TRUE(job()->steps.last().done);
        hand.press("Mark ready and tell the customer");
        EXPECT_EQ(job()->status, JobStatus::ready);

        hand.press("Money");
        hand.press("Issue invoice");
        user->waitToSee("Issue invoice?");
        hand.press("Issue invoice");
        user->waitToSee("Record payment");
        EXPECT_TRUE(job()->invoiceNumber);
        hand.press("Record payment");
        hand.fill("Amount (DKK)", "600");
        hand.press("Card");
        hand.press("Save");
        user->waitUntilGone("Note (optional)");
        user->waitToSee("Part paid");
        hand.press("Record payment");
        hand.press("Card");
        hand.press("Save");
        user->waitFor([&] { return job()->payments.size() == 2; });
        EXPECT_NEAR(job()->balance(shop->settings), 0, 0.004);
        user->waitToSee("Paid, ready to hand over");
    }

    // The Tab key until it is reached; what follows the name is its state.
    void tabTo(const QString& what) {
        const auto isThere = [&] {
            const QString now = user->focused();
            return now == what || now.startsWith(what + ", ");
        };
        user->waitFor([&] { return user->find(what); }, what);
        for (int steps = 0; steps < 150 && !isThere(); ++steps) user->press(Qt::Key_Tab);
        user->waitFor(isThere, "the Tab key to lead to " + what);
    }

    ReportService service{*shop, systemPrintService()};
    TestMailServer mail;
    QString id;
};

} // namespace

TEST_F(WholeRoad, ByMouseAlone) {
    user->click("Jobs");
    user->click("iPhone 13");
    user->click("Open job");
    walk({[this](const QString& what) { user->click(what); },
          [this](const QString& entry, int) { user->click(entry); },
          [this](const QString& item) { user->click(item); },
          [this](const QString& field, const QString& text) { user->fill(field, text); }});
}

TEST_F(WholeRoad, ByKeyboardAlone) {
    user->press(Qt::CTRL | Qt::Key_K);
    user->type(job()->number);
    user->waitToSee("iPhone 13");
    user->press(Qt::Key_Return);
    user->waitToSee("Start diagnosis");
    walk({[this](const QString& what) {
              tabTo(what);
              user->press(Qt::Key_Space);
          },
          [this](const QString& entry, int place) {
              user->waitToSee(entry);
              for (int i = 0; i < place; ++i) user->press(Qt::Key_Down);
              user->press(Qt::Key_Return);
          },
          [this](const QString& item) { user->type(item + '\n'); },
          [this](const QString& field, const QString& text) {
              tabTo(field);
              user->press(QKeySequence::SelectAll);
              user->type(text);
          }});
}
