#include "ui/checkin/counter.h"
#include "ui/shop/quitting.h"
#include "util/files.h"

#include <QDir>

namespace {

class Draft : public Counter {
protected:
    // The program is killed: only what is on the disk is there afterwards.
    void startAgainAfterKill() {
        const QString copy = shop.path("after-kill");
        QDir().mkpath(copy);
        for (const QString& name : QDir(store->folder()).entryList(QDir::Files))
            QFile::copy(store->folder() + '/' + name, copy + '/' + name);
        window.reset();
        reopened = finished(AppStore::openIn(copy));
        store = reopened.get();
        finished(reopened->takeOver()); // the killed program has left its lock
        openWindow();
    }
    bool isOnDisk(const QByteArray& text) { return readFile(store->dataPath()).contains(text); }
    ~Draft() override { window.reset(); }

    std::unique_ptr<AppStore> reopened;
};

} // namespace

TEST_F(Draft, isOfferedAgainAfterAKillWithoutAnySecret) {
    checkIn();
    user->type("Kim Lund\n");
    user->fill("checkin-model", "Radio");
    user->click("Scratches");
    user->click("Passcode");
    user->type("secret-4711");
    user->fill("checkin-problem", "Hums");
    user->waitFor([&] { return QFile::exists(store->dataPath()) && isOnDisk("Hums"); }, "the draft");
    EXPECT_FALSE(isOnDisk("4711"));

    startAgainAfterKill();
    checkIn();
    EXPECT_TRUE(user->sees("Continuing the check-in you started earlier."));
    EXPECT_EQ(user->valueOf("checkin-name"), "Kim Lund");
    EXPECT_EQ(user->valueOf("checkin-problem"), "Hums");
    user->click("Save without signature");
    const auto job = newJob();
    ASSERT_TRUE(job);
    EXPECT_EQ(job->condition, "Scratches");
    EXPECT_TRUE(store->settings.checkInDraft.isEmpty());
}

TEST_F(Draft, holdsTheLastLetterWhenTheProgramIsQuit) {
    checkIn();
    user->type("Kim Lund\n");
    user->fill("Phone", "12345678");
    aboutToQuit().notify();
    finished(shop->flush());
    EXPECT_TRUE(isOnDisk("12345678"));
}

TEST_F(Draft, isThisComputersOwnAndADayOldAtMost) {
    const struct {
        QString at, computer;
        bool offered, stays;
    } cases[]{
        {"2026-03-04T10:00:00.000", store->deviceId(), true, true},
        {"2026-03-04T09:59:59.000", store->deviceId(), false, false},
        {"", store->deviceId(), true, true},
        {"2026-03-05T09:00:00.000", "another computer", false, true},
    };
    for (const auto& c : cases) {
        const QString text = R"({"at":"%1","computer":"%2","custName":"Kim","newCustomer":true})";
        shop->settings.checkInDraft.json = text.arg(c.at, c.computer).toStdString();
        checkIn();
        EXPECT_EQ(user->sees("Continuing the check-in you started earlier."), c.offered)
            << c.at.toStdString();
        EXPECT_EQ(!store->settings.checkInDraft.isEmpty(), c.stays) << c.at.toStdString();
        user->click("page-close");
        if (c.offered) user->click("Discard");
        EXPECT_FALSE(newJob());
        EXPECT_EQ(store->settings.checkInDraft.isEmpty(), c.computer == store->deviceId());
    }
}

TEST_F(Draft, closingAsksBeforeItThrowsAnythingAway) {
    checkIn();
    user->type("Kim"); // a search alone is no loss
    user->press(Qt::Key_Escape);
    EXPECT_FALSE(newJob());

    checkIn();
    user->fill("checkin-problem", "Hums");
    user->press(Qt::Key_Escape);
    user->click("Keep editing");
    EXPECT_EQ(user->valueOf("checkin-problem"), "Hums");
    user->press(Qt::Key_Escape);
    user->click("Discard");
    EXPECT_FALSE(newJob());
    EXPECT_TRUE(store->settings.checkInDraft.isEmpty());
}
