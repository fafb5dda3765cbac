#include "data/auto_backup.h"
#include "support/shop.h"
#include "util/files.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
struct BackedUpShop : testing::Test {
    TestShop shop;
    QTemporaryDir backups, copies;
    QString copyDir = copies.path();
    AutoBackupRunner runner{*shop, {[this] { return backups.path(); }, [this] { return copyDir; }}};

    AutoBackupResult run() { return finished(runner.runIfDue()); }
    AutoBackupResult runAfterAChange() {
        shop.addCustomer("Ada");
        return run();
    }
    QStringList files() const { return QDir(backups.path()).entryList(QDir::Files); }
    void fill(const QString& name, int size) { writeFile(backups.filePath(name), QByteArray(size, 'x')); }
};
} // namespace

TEST_F(BackedUpShop, IsBackedUpOnceADayAfterAChange) {
    EXPECT_EQ(run(), AutoBackupResult::notDue);
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::done);
    EXPECT_EQ(files(), QStringList{"quelmo-auto-2026-03-05.zip"});
    EXPECT_EQ(QDir(copyDir).entryList(QDir::Files),
              QStringList{AutoBackupRunner::copyFileNameFor(shop.now, runner.label())});
    shop.now = shop.now + 1h;
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::notDue);
    shop.now = shop.now + 13h; // past midnight
    EXPECT_EQ(run(), AutoBackupResult::done);
    shop.now = shop.now + 48h;
    EXPECT_EQ(run(), AutoBackupResult::notDue); // nothing changed since

    shop->settings.autoBackup = AutoBackup::weekly;
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::notDue);
    shop.now = shop.now + 24h * 5;
    TestMember member;
    shop->memberClient = &member;
    EXPECT_EQ(run(), AutoBackupResult::notDue);
    shop->memberClient = nullptr;
    EXPECT_EQ(run(), AutoBackupResult::done);
}

TEST_F(BackedUpShop, KeepsTheNewestSevenAndWhatIsFarRicher) {
    for (int day = 1; day <= 9; ++day)
        fill(QString("quelmo-auto-2026-02-0%1.zip").arg(day), day == 1 ? 1'000'000 : 10);
    for (const char* other : {"quelmo-auto-2026-03-06.zip", "quelmo-backup-2026-01-01_0930.zip", "notes.txt"})
        fill(other, 10);
    fill("quelmo-auto-2026-02-05.zip.part", 10);
    fill("quelmo-auto-2026-02-05.zip.part.part.x1Y2z3", 10);
    fill("quelmo-auto-2026-03-05.zip", 1'000'000); // of this morning, before a restore
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::done);
    EXPECT_EQ(files(), (QStringList{"notes.txt", "quelmo-auto-2026-02-01.zip", "quelmo-auto-2026-02-04.zip",
                                    "quelmo-auto-2026-02-05.zip", "quelmo-auto-2026-02-06.zip",
                                    "quelmo-auto-2026-02-07.zip", "quelmo-auto-2026-02-08.zip",
                                    "quelmo-auto-2026-02-09.zip", "quelmo-auto-2026-03-05.zip",
                                    "quelmo-auto-2026-03-06.zip", "quelmo-backup-2026-01-01_0930.zip",
                                    "quelmo-kept-2026-03-05_100000.zip"}));
}

TEST_F(BackedUpShop, TellsWhatCouldNotBeWritten) {
    copyDir = shop.path("no such folder");
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::doneWithoutCopy);
    EXPECT_TRUE(shop->copyMissed());
    shop.now = shop.now + 24h;
    backups.remove();
    EXPECT_EQ(runAfterAChange(), AutoBackupResult::failed);
    EXPECT_FALSE(shop->autoBackupError().isEmpty());
    EXPECT_EQ(shop->settings.lastAutoBackupAt, shop.now - 24h);
}

TEST(AutoBackup, LabelsNameAComputerBriefly) {
    EXPECT_EQ(AutoBackupRunner::deviceLabel("A1-b2_C3"), "device-a1b2c3");
    EXPECT_EQ(AutoBackupRunner::deviceLabel("abcdefghijKLMNOPQRST"), "device-mnopqrst");
    EXPECT_EQ(AutoBackupRunner::deviceLabel(""), "device");
}
