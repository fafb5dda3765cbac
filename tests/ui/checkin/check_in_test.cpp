#include "support/everyone.h"
#include "support/user.h"
#include "ui/checkin/counter.h"
#include "ui/shared/picking.h"
#include "util/files.h"

#include <QFile>
#include <QImage>

class CheckIn : public Counter {};

TEST_F(CheckIn, aReturningCustomerIsCheckedInByKeyboardAlone) {
    shop.addCustomer("Mette Berg");
    const auto mette = shop.addCustomer("Mette Holm");
    const auto phone = shop.addDevice(mette, DeviceType::phone);
    shop.now = shop.now + std::chrono::hours(1);
    shop.addDevice(mette, DeviceType::laptop); // offered first

    checkIn();
    EXPECT_EQ(user->focused(), "checkin-customer");
    user->type("mette\n"); // two of that name: nothing happens yet
    user->type(" h\n");
    user->press(Qt::Key_Right);
    user->type("\n");
    EXPECT_EQ(user->focused(), "checkin-problem");
    user->type("Does not charge");
    user->press(Qt::CTRL | Qt::SHIFT | Qt::Key_Return);

    const auto job = newJob();
    ASSERT_TRUE(job);
    EXPECT_TRUE(made->print);
    EXPECT_EQ(job->customerId, mette->id);
    EXPECT_EQ(job->deviceId, phone->id);
    EXPECT_EQ(job->problem, "Does not charge");
    EXPECT_EQ(job->technician, "Anna");
    EXPECT_TRUE(job->intakeTerms.isEmpty());
    EXPECT_EQ(store->devices.size(), 2u);
}

TEST_F(CheckIn, aNewCustomerIsCheckedInByMouseAndSigns) {
    checkIn();
    expectEveryoneCanUse(*window);
    user->fill("checkin-customer", "+45 12 34 56 78");
    user->click("New customer: +45 12 34 56 78");
    EXPECT_EQ(user->valueOf("Phone"), "+45 12 34 56 78");
    user->fill("checkin-name", "kim lund");
    user->fill("checkin-model", "iphone 15 pro max");
    user->click("Apple iPhone 15 Pro Max");
    user->click("Cracked screen");
    user->click("Battery");
    user->click("Battery");
    user->click("Received by post");
    user->fill("Send it back to", "Havnegade 1");
    user->click("Charger");
    user->click("Case");
    user->fill("Anything else (optional)", "adapter");
    user->click("Passcode");
    user->type(" 1234 ");
    user->click("Pattern");
    user->click("Draw pattern");
    expectEveryoneCanUse(*window);
    user->draw("pattern-pad", {{0.17, 0.17}, {0.83, 0.17}, {0.17, 0.83}});
    user->click("Save");
    user->click("Customer signs and finish");
    expectEveryoneCanUse(*window);
    user->draw("signature-pad", {{0.2, 0.5}, {0.5, 0.3}, {0.8, 0.6}});
    user->click("Done");

    const auto job = newJob();
    ASSERT_TRUE(job);
    const auto customer = store->customer(job->customerId);
    EXPECT_EQ(customer->name, "Kim Lund");
    EXPECT_EQ(customer->phone, "+45 12 34 56 78");
    const auto device = store->device(job->deviceId);
    EXPECT_EQ(device->title(), "Apple iPhone 15 Pro Max");
    EXPECT_EQ(device->os, DeviceOs::ios);
    EXPECT_EQ(job->problem, "Cracked screen, battery");
    EXPECT_EQ(job->accessories, "Charger, Case, adapter");
    EXPECT_TRUE(job->byPost);
    EXPECT_EQ(job->returnAddress, "Havnegade 1");
    EXPECT_EQ(job->unlockKind, UnlockKind::pattern);
    EXPECT_EQ(job->unlockPattern, "1-2-3-5-7");
    EXPECT_EQ(job->unlockCode, "") << "the passcode belongs to a kind that wasn't kept";
    EXPECT_EQ(job->intakeTerms, store->settings.intakeTerms);
    const QImage signature(store->mediaFile(job->intakeSignature.value_or("")));
    EXPECT_EQ(qAlpha(signature.pixel(0, 0)), 0);
    EXPECT_TRUE(store->settings.checkInDraft.isEmpty());
}

TEST_F(CheckIn, aKnownModelThatIsTypedToItsEndIsThatOne) {
    shop->upsertDevice(
        {.type = DeviceType::tablet, .os = DeviceOs::ipados}); // the last one's sort is offered
    checkIn();
    user->type("jan van der berg\n");
    user->fill("checkin-model", "galaxy s21");
    user->fill("Brand", "samsung");
    user->click("Save without signature");
    const auto job = newJob();
    ASSERT_TRUE(job);
    const auto device = store->device(job->deviceId);
    EXPECT_EQ(device->title(), "Samsung Galaxy S21");
    EXPECT_EQ(device->type, DeviceType::phone);
    EXPECT_EQ(device->os, DeviceOs::android);
    EXPECT_EQ(store->customer(job->customerId)->name, "Jan van der Berg");
}

TEST_F(CheckIn, saysWhatIsMissingAndLeadsThere) {
    const auto owner = shop.addCustomer("Mette Holm");
    shop.addDevice(owner, DeviceType::phone);
    const struct {
        std::function<void()> fill;
        QString message, focused;
    } cases[]{
        {[&] { user->type("zz"); }, "Choose or add a customer", "checkin-customer"},
        {[&] {
             user->click("New customer: zz");
             user->fill("checkin-name", "");
         },
         "Type the customer's name", "checkin-name"},
        {[&] { user->type("Zoe"); }, "Type the device brand or model", "checkin-model"},
        {[&] {
             user->click("Find existing instead");
             user->fill("checkin-customer", "mette\n");
         },
         "Choose the device", ""},
    };
    checkIn();
    for (const auto& c : cases) {
        c.fill();
        user->click("Save without signature");
        EXPECT_TRUE(user->sees(c.message)) << user->texts().join(" | ").toStdString();
        if (!c.focused.isEmpty()) EXPECT_EQ(user->focused(), c.focused);
    }
    EXPECT_TRUE(store->jobs.empty());
}

TEST_F(CheckIn, editingWhatIsMissingTakesTheMessageAway) {
    checkIn();
    user->click("Save without signature");
    user->fill("Serial number / IMEI (optional)", "1");
    EXPECT_TRUE(user->sees("Choose or add a customer"));
    user->fill("checkin-customer", "a");
    EXPECT_FALSE(user->sees("Choose or add a customer"));
}

TEST_F(CheckIn, aCancelledSignatureLeavesNothingBehind) {
    const auto before = counts();
    checkIn();
    user->type("Kim\n");
    user->fill("checkin-model", "Radio");
    user->click("Customer signs and finish");
    user->waitToSee("Customer signature");
    user->click("page-close");
    user->waitUntilGone("Customer signature");
    EXPECT_EQ(counts(), before);
    EXPECT_EQ(user->valueOf("checkin-model"), "Radio");
    user->click("Save without signature");
    EXPECT_TRUE(newJob());
}

TEST_F(CheckIn, aDoubleClickRemovesOnePhoto) {
    QStringList files;
    for (const char* name : {"front.png", "back.png", "side.png"}) {
        files << shop.path(name);
        QImage(40 + int(files.size()), 30, QImage::Format_RGB32).save(files.last());
    }
    const auto system =
        std::exchange(askForFiles, [&](FileQuestion) -> Task<QStringList> { co_return files; });
    checkIn();
    user->click("Choose photo files");
    user->waitFor([&] { return user->find("Remove"); }, "the photos");
    user->doubleClick("Remove");
    user->fill("checkin-customer", "Kim\n");
    user->fill("checkin-model", "Radio");
    user->click("Save without signature");
    const auto job = newJob();
    ASSERT_TRUE(job);
    EXPECT_EQ(job->photos.size(), 2);
    askForFiles = system;
}

TEST_F(CheckIn, theJobStandsWhenItsSignatureCannotBeStored) {
    QDir(store->mediaDir()).removeRecursively();
    writeFile(store->mediaDir(), "a file where the folder should be");
    checkIn();
    user->type("Kim\n");
    user->fill("checkin-model", "Radio");
    user->click("Customer signs and finish");
    user->draw("signature-pad", {{0.2, 0.5}, {0.8, 0.6}});
    user->click("Done");
    ASSERT_TRUE(newJob());
    user->waitToSee("The job is saved, but the photos or the signature could not be stored.");
    EXPECT_EQ(counts(), (Counts{1, 1, 1, 2}));
}

TEST_F(CheckIn, aSecondTryCreatesNothingTwice) {
    struct Failing : TestMember {
        QString nextTempNumber() override {
            if (issued == 0 && std::exchange(fails, false)) throw std::runtime_error("no number");
            return TestMember::nextTempNumber();
        }
        bool fails = true;
    } member;
    shop->memberClient = &member;
    checkIn();
    user->type("Kim\n");
    user->fill("checkin-model", "Radio");
    user->click("Save without signature");
    user->waitToSee("Could not save the check-in.");
    EXPECT_TRUE(store->jobs.empty());
    user->click("Save without signature");
    ASSERT_TRUE(newJob());
    EXPECT_EQ(store->customers.size(), 1u);
    EXPECT_EQ(store->devices.size(), 1u);
    shop->memberClient = nullptr;
}
