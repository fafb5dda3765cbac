#include "models/format.h"
#include "support/everyone.h"
#include "support/screen_test.h"
#include "ui/frame/shell.h"
#include "ui/shared/picking.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/open.h"

#include <QBuffer>
#include <QImage>

using namespace std::chrono_literals;

namespace {

// The page of one job, over the frame.
class JobPageTest : public ScreenTest {
protected:
    JobPageTest() {
        const auto owner = shop->upsertCustomer({.name = "Mette Holm", .phone = "+45 12 34 56 78"});
        const auto device = shop->upsertDevice(
            {.customerId = owner->id, .type = DeviceType::phone, .brand = "Apple", .model = "iPhone 13"});
        id = shop->createJob(owner->id, device->id, "Cracked screen")->id;
    }
    ~JobPageTest() override {
        askForFiles = asked;
        focusedJob().set({});
    }
    Ref<Job> job() { return shop->job(id); }
    // What another computer of the shop does.
    void elsewhere(std::function<void(Job&)> change) {
        change(shop.change(job()));
        shop->changed();
        settle();
    }
    void open(JobTab tab = JobTab::overview, QSize size = {1440, 900}) {
        ScreenTest::open(view<Shell>(), size);
        settle();
        openJob(id, tab);
        settle();
    }
    void addLine(double price) {
        shop->addLine(job(), {.description = "Screen", .qty = 1, .unitPrice = price});
    }

    QString id;
    decltype(askForFiles) asked = askForFiles;
};

} // namespace

TEST_F(JobPageTest, theNextStepLeadsFromCheckInToReady) {
    open();
    expectEveryoneCanUse(*window);
    user->click("Photos and signature");
    user->waitToSee("Customer signature");
    expectEveryoneCanUse(*window);
    user->click("Start diagnosis");
    EXPECT_EQ(job()->status, JobStatus::diagnosing);
    user->click("Send quote");
    user->waitToSee("Add parts and labour first.");
    EXPECT_EQ(job()->status, JobStatus::diagnosing);

    addLine(1000);
    settle();
    user->click("Send quote · " + fmtMoney(1000));
    EXPECT_EQ(job()->status, JobStatus::awaitingApproval);
    user->click("Customer said yes");
    EXPECT_EQ(job()->status, JobStatus::repairing);
    user->click("Mark ready and tell the customer");
    EXPECT_EQ(job()->status, JobStatus::ready);
    EXPECT_TRUE(user->sees(fmtMoney(1000) + " to pay at collection"));

    user->click("job-status");
    user->click("In repair");
    user->click("Move back");
    EXPECT_EQ(job()->status, JobStatus::repairing);
}

TEST_F(JobPageTest, aDoubleClickOnTheNextStepTakesOne) {
    open(JobTab::overview, {800, 600});
    user->doubleClickSlowly("Start diagnosis");
    EXPECT_EQ(job()->status, JobStatus::diagnosing);
}

TEST_F(JobPageTest, aNoAsksForTheDiagnosisFee) {
    shop->settings.diagnosisFee = 250;
    addLine(1000);
    shop.change(job()).status = JobStatus::awaitingApproval;
    open();
    user->click("Customer said no");
    user->click("Cancel");
    EXPECT_EQ(job()->status, JobStatus::awaitingApproval);
    user->click("Customer said no");
    user->click("Charge the fee");
    EXPECT_EQ(job()->status, JobStatus::ready);
    ASSERT_EQ(job()->lineItems.size(), 1);
    EXPECT_EQ(job()->lineItems[0].unitPrice, 250);
    user->click("Money");
    user->waitToSee("Declined by the customer.");
    elsewhere([](Job& own) { own.declinedLines.clear(), own.lineItems.clear(); });
    user->waitUntilGone("Declined by the customer.");
    EXPECT_FALSE(user->sees("then send the quote."));
}

TEST_F(JobPageTest, whatIsTypedStaysWhileTheJobChangesElsewhere) {
    open();
    user->click("problem");
    user->press(Qt::CTRL | Qt::Key_End);
    user->type(", bat");
    user->click("new-note"); // half a note
    user->type("Called");
    elsewhere([](Job& own) { own.problem = "Glass broken", own.technician = "Bo"; });
    EXPECT_EQ(user->valueOf("problem"), "Glass broken"); // nobody is there
    EXPECT_EQ(user->valueOf("new-note"), "Called");

    user->click("problem");
    user->press(Qt::CTRL | Qt::Key_End);
    user->type(" at the top");
    elsewhere([](Job& own) { own.technician = "Anna", own.problem = "Broken"; });
    user->type(" left");
    EXPECT_EQ(job()->problem, "Glass broken at the top left");
    EXPECT_EQ(job()->technician, "Anna");
}

TEST_F(JobPageTest, anInvoiceFallsDueWhileItsPageIsOpen) {
    addLine(100);
    shop->issueInvoice(job());
    shop.now = *job()->dueDate() - 100ms;
    open(JobTab::money);
    EXPECT_FALSE(user->sees("Overdue"));
    shop.now = shop.now + 110ms;
    user->waitToSee("Overdue");
}

TEST_F(JobPageTest, aNoteIsWrittenDeletedAndBroughtBack) {
    for (int i = 0; i < 9; ++i) shop->addNote(job(), "Earlier " + QString::number(i), true);
    open();
    EXPECT_FALSE(user->sees("Earlier 0"));
    user->click("Show 2 more");
    EXPECT_TRUE(user->sees("Earlier 0"));
    user->click("Internal only");
    user->click("new-note");
    user->type(" New battery fitted ");
    user->press(Qt::Key_Escape); // the page goes, the words stay
    openJob(id, JobTab::overview);
    settle();
    user->click("Internal only");
    user->click("Add note");
    ASSERT_EQ(job()->notes.last().text, "New battery fitted");
    EXPECT_FALSE(job()->notes.last().internal);
    user->click("Delete note"); // the newest comes first
    EXPECT_EQ(job()->notes.size(), 10);
    user->click("Undo");
    EXPECT_EQ(job()->notes.last().text, "New battery fitted");
}

TEST_F(JobPageTest, aJobDeletedElsewhereClosesWithAWord) {
    open();
    shop->deleteJob(job());
    user->waitToSee("This job was deleted.");
    EXPECT_FALSE(user->find("problem"));
    user->click("page-close");
    user->waitUntilGone("This job was deleted.");
}

TEST_F(JobPageTest, dialogsGoWithAJobDeletedElsewhere) {
    addLine(100);
    const Job whole = *job();
    const auto opensAndGoes = [&](JobTab tab, const QStringList& ways, const QString& dialog) {
        SCOPED_TRACE(dialog.toStdString());
        openJob(id, tab);
        settle();
        for (const QString& way : ways) user->click(way);
        user->waitToSee(dialog);
        shop->deleteJob(job());
        user->waitUntilGone(dialog);
        user->waitToSee("This job was deleted.");
        user->click("page-close");
        user->waitUntilGone("This job was deleted.");
        shop->jobs.push_back(std::make_shared<Job>(whole));
        shop->changed();
    };
    open();
    shop->settings.mileageRate = 2;
    opensAndGoes(JobTab::repair, {"Add", "Custom line"}, "Add part or labour");
    opensAndGoes(JobTab::repair, {"Add", "Call-out and travel"}, "Distance there and back");
    opensAndGoes(JobTab::diagnose, {"Wireless charging"}, "Details / measurement");
    opensAndGoes(JobTab::overview, {"More", "Cancel job"}, "The job is closed without a repair.");
    opensAndGoes(JobTab::overview, {"More"}, "Delete job");

    openJob(id, JobTab::money);
    settle();
    user->click("Record payment");
    user->click("Card");
    shop->deleteJob(job());
    user->waitToSee("This job was deleted.");
    user->click("Save"); // the money was taken: what becomes of it has to be said
    user->waitToSee("This job was deleted meanwhile. Nothing was recorded.");
}

TEST_F(JobPageTest, deletingAndCancellingKeepTheBooks) {
    open();
    user->click("More");
    user->click("Cancel job");
    user->click("Cancel job"); // the question's button
    EXPECT_EQ(job()->status, JobStatus::cancelled);
    user->click("More");
    user->click("Reopen");
    EXPECT_EQ(job()->status, JobStatus::diagnosing);
    elsewhere([](Job& own) { own.invoiceNumber = "F-1", own.status = JobStatus::ready; });
    user->click("More");
    EXPECT_TRUE(user->sees("Invoiced jobs stay for the books"));
    user->click("Cancel job");
    user->waitToSee("Invoice F-1 is issued. Credit it on the Money tab before cancelling the job.");
    elsewhere([](Job& own) { own.invoiceNumber.reset(), own.payments = {{.amount = 50}}; });
    user->click("More");
    EXPECT_TRUE(user->sees("Paid jobs stay for the books"));
    user->press(Qt::Key_Escape);
    elsewhere([](Job& own) { own.payments.clear(); });
    user->click("More");
    user->click("Delete job");
    user->click("Delete");
    EXPECT_FALSE(job());
    EXPECT_FALSE(user->sees("This job was deleted."));
}

TEST_F(JobPageTest, theCheckInCanBeCompletedLater) {
    shop->settings.intakeTerms = QStringList{"A", "B"};
    shop.change(job()).intakeTerms = QStringList{"B", "C"}; // C has left the settings
    open(JobTab::checkIn);
    user->click("Tick all");
    EXPECT_EQ(job()->intakeTerms, (QStringList{"A", "B", "C"}));
    user->click("Untick all");
    EXPECT_TRUE(job()->intakeTerms.isEmpty());

    user->click("Passcode");
    user->fill("Passcode, PIN or password", " 12 34 ");
    EXPECT_EQ(job()->unlockCode, " 12 34 ");
    user->click("Pattern");
    user->click("Cancel");
    EXPECT_EQ(job()->unlockKind, UnlockKind::code);
    elsewhere([](Job& own) { own.unlockCode.clear(); });
    EXPECT_EQ(user->valueOf("Passcode, PIN or password"), "");

    user->click("Sign now");
    user->draw("signature-pad", {{0.2, 0.5}, {0.5, 0.3}, {0.8, 0.6}});
    user->click("Done");
    user->waitToSee("Sign again");

    QImage image(40, 30, QImage::Format_RGB32);
    image.fill(Qt::red);
    image.save(shop.path("one.png"));
    askForFiles = [path = shop.path("one.png")](FileQuestion) -> Task<QStringList> {
        co_return QStringList{path};
    };
    user->click("Add photos");
    user->waitToSee("Photos (1)");
    expectEveryoneCanUse(*window);
    user->click("Photo of " + fmtDateTime(job()->photos[0].at));
    user->waitFor([&] { return user->find("Larger"); });
    user->click("Larger");
    expectEveryoneCanUse(*window);
    user->click("Delete photo");
    user->click("Delete");
    user->waitToSee("Photos (0)");
}

TEST_F(JobPageTest, closingGivesTheMenusBackTheirJob) {
    const auto other = shop->createJob(job()->customerId, job()->deviceId, "Other");
    open();
    openJob(other->id);
    settle();
    EXPECT_EQ(focusedJob().job()->id, other->id);
    user->click("page-close");
    user->waitFor([&] { return focusedJob().job() && focusedJob().job()->id == id; });
}

TEST_F(JobPageTest, AnotherJobCanBeLookedForWhileOneIsOpen) {
    open();
    user->press(Qt::CTRL | Qt::Key_K);
    user->waitToSee("Finds jobs and customers in every status, including collected ones.");
}
