#include "data/folders.h"
#include "data/sign_of_life.h"
#include "support/shop.h"
#include "util/files.h"

#include <QDir>
#include <QProcess>
#include <gtest/gtest.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {
std::unique_ptr<AppStore> openAgain(const TestShop& shop) {
    return finished(AppStore::openIn(shop->folder()));
}

void writeLockOf(const TestShop& shop, const QString& at) {
    writeFile(shop.path("quelmo.lock"),
              QString(R"({"session":"other","device":"Counter","since":"2026-03-05T08:00:00","at":"%1"})")
                  .arg(at)
                  .toUtf8());
}
} // namespace

TEST(Lock, OnlyOneProgramWritesAndTheOtherCanTakeOver) {
    TestShop shop;
    shop.addCustomer("Ada");
    finished(shop->flush());

    const auto second = openAgain(shop);
    EXPECT_TRUE(second->lockedOut());
    EXPECT_EQ(second->lockHolder()->device, shop->deviceName());
    EXPECT_EQ(second->customers.size(), 1u);
    second->settings.businessName = "Written at the second";
    second->changed();
    EXPECT_FALSE(finished(second->flush()));

    shop.addCustomer("Bo");
    finished(shop->flush());
    finished(second->takeOver());
    EXPECT_FALSE(second->readOnly());
    EXPECT_EQ(second->customers.size(), 2u);
    // What was typed there before is in a backup.
    const QDir backups(backupsFolder());
    const auto kept = backups.entryList({"quelmo-not-saved-*.zip"});
    ASSERT_EQ(kept.size(), 1);
    QFile::remove(backups.filePath(kept[0]));

    finished(shop->checkLock());
    EXPECT_TRUE(shop->lockedOut());
    finished(second->close());
    finished(shop->checkLock());
    EXPECT_FALSE(shop->lockedOut());
}

TEST(Lock, WhatWasTypedBeforeTheDataWasTakenIsKeptWhenTheProgramEnds) {
    const QTemporaryDir home; // of its own: other tests look at the backups too
    const QByteArray before = qgetenv("HOME");
    qputenv("HOME", home.path().toUtf8());
    TestShop shop;
    finished(shop->flush());
    const auto second = openAgain(shop);
    finished(second->takeOver());
    shop.addCustomer("Typed last");
    finished(shop->close());

    const QDir backups(backupsFolder());
    const auto kept = backups.entryList({"quelmo-not-saved-*.zip"});
    ASSERT_EQ(kept.size(), 1);
    finished(second->importBackup(backups.filePath(kept[0])));
    EXPECT_EQ(second->customers.at(0)->name, "Typed last");
    qputenv("HOME", before);
}

// Two readings at once: the second would bring the older state back.
TEST(Lock, WhatIsChangedRightAfterATakeOverStays) {
    TestShop shop;
    for (int i = 0; i < 2000; ++i) shop.addCustomer("Ada");
    finished(shop->flush());
    const auto second = openAgain(shop);
    bool typed = false;
    const auto listening = second->listen([&] {
        if (!second->readOnly() && !std::exchange(typed, true)) second->upsertCustomer({.name = "New"});
    });
    auto wanted = second->takeOver(), again = second->takeOver();
    finished(std::move(wanted));
    finished(std::move(again));
    EXPECT_EQ(second->customers.size(), 2001u);
    EXPECT_EQ(second->customers.back()->name, "New");
}

TEST(Lock, ALockCountsWhileItIsFresh) {
    struct Case {
        const char* at;
        bool lockedOut;
    };
    for (const Case& c : {Case{"2026-03-05T09:58:20", true},
                          {"2026-03-05T09:56:40", false},
                          {"2026-03-05T10:01:40", true},
                          {"2026-03-05T10:03:20", false},
                          {"", false}}) {
        TestShop shop;
        writeLockOf(shop, c.at);
        finished(shop->checkLock());
        EXPECT_EQ(shop->lockedOut(), c.lockedOut) << c.at;
        EXPECT_EQ(readFile(shop.path("quelmo.lock")).contains("Counter"), c.lockedOut) << c.at;
    }
}

TEST(Lock, AnUnreadableLockChangesNothing) {
    TestShop shop;
    writeFile(shop.path("quelmo.lock"), "nonsense");
    finished(shop->checkLock());
    EXPECT_FALSE(shop->readOnly());
    EXPECT_EQ(readFile(shop.path("quelmo.lock")), "nonsense");
}

// Started by the test below.
TEST(Lock, DISABLED_HoldsTheDataUntilKilled) {
    const auto store = finished(AppStore::openIn(qEnvironmentVariable("QUELMO_HELD_FOLDER")));
    if (store->readOnly()) return;
    store->upsertCustomer({.name = "Typed before the crash"});
    finished(store->flush());
    writeFile(store->folder() + "/held", {});
    for (const pid_t test = getppid(); getppid() == test;) QTest::qWait(1000);
}

TEST(Lock, WhoCrashedOnThisComputerHoldsNothing) {
    const QTemporaryDir folder;
    if (SignOfLife().show(folder.path()).isEmpty()) GTEST_SKIP() << "this system has no id, as in containers";
    qputenv("QUELMO_HELD_FOLDER", folder.path().toLocal8Bit());
    QProcess other;
    other.start(QCoreApplication::applicationFilePath(),
                {"--gtest_also_run_disabled_tests", "--gtest_filter=Lock.DISABLED_HoldsTheDataUntilKilled"});
    ASSERT_TRUE(comesTrue([&] { return QFile::exists(folder.filePath("held")); }));
    const QString lockPath = folder.filePath("quelmo.lock");

    const auto waiting = finished(AppStore::openIn(folder.path()));
    EXPECT_TRUE(waiting->lockedOut());
    other.kill();
    other.waitForFinished();
    const QByteArray left = readFile(lockPath);

    // The same lock from another computer counts until it is old.
    QByteArray elsewhere = left;
    const qsizetype sign = elsewhere.indexOf("\"sign\":\"") + 8;
    elsewhere.replace(sign, 4, "zzzz");
    writeFile(lockPath, elsewhere);
    finished(waiting->checkLock());
    EXPECT_TRUE(waiting->lockedOut());

    writeFile(lockPath, left);
    finished(waiting->checkLock());
    EXPECT_FALSE(waiting->readOnly());
    ASSERT_EQ(waiting->customers.size(), 1u);
    EXPECT_EQ(waiting->customers[0]->name, "Typed before the crash");
    EXPECT_TRUE(finished(AppStore::openIn(folder.path()))->lockedOut()); // this one lives
}
