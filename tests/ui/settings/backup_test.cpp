#include "data/folders.h"
#include "support/screen_test.h"
#include "ui/documents/reports.h"
#include "ui/exchange/save_backup.h"
#include "ui/settings/settings_page.h"
#include "ui/shared/picking.h"
#include "ui/shop/ui_prefs.h"

#include <QDir>

class BackupSettingsTest : public ScreenTest {
protected:
    BackupSettingsTest() {
        QDir(backupsFolder()).removeRecursively();
        QDir(exportsFolder()).removeRecursively();
        backupNow = saveBackup;
        deliverFiles = [this](QStringList paths) -> Task<> { return take(paths); };
        settingsWanted.set(SettingsTopic::backup);
    }
    ~BackupSettingsTest() override {
        askForFiles = before;
        deliverFiles = deliver;
        uiPrefs().setBackupCopyDir({});
    }
    Task<> take(QStringList paths) {
        handed = paths;
        throw ShownError("The folder could not be opened.");
        co_return;
    }
    void answerWith(const QString& path) {
        static QString chosen;
        chosen = path;
        askForFiles = [](FileQuestion) -> Task<QStringList> { co_return QStringList{chosen}; };
    }

    QStringList handed;
    const std::function<Task<QStringList>(FileQuestion)> before = askForFiles;
    const std::function<Task<>(QStringList)> deliver = deliverFiles;
};

TEST_F(BackupSettingsTest, aBackupComesBackWithEveryPageAndField) {
    shop.addCustomer("Anna");
    shop->settings.autoBackup = AutoBackup::weekly;
    shop->settings.smtpPassword = shop->settings.aiKey = "secret";
    User& user = open(view<SettingsPage>());
    user.screenshot("settings-backup");
    user.click("Export backup");
    user.waitToSee("Backup saved: ");
    user.waitFor([&] { return !handed.isEmpty(); });

    shop.now = shop.now + std::chrono::hours(2);
    user.click("Erase all data");
    user.waitToSee("the price list with its stock, gift cards");
    user.screenshot("erase");
    user.click("Erase");
    user.waitToSee(
        "All data erased. Your data from before is kept in quelmo-before-restore-2026-03-05_120000.zip.");
    EXPECT_TRUE(shop->customers.empty());
    user.click("Back up automatically");
    user.click("Off");

    answerWith(handed[0]);
    user.click("Restore backup");
    user.click("Restore");
    user.waitToSee("This backup is older than your data");
    user.click("Restore the older backup");
    user.waitToSee("Backup restored.");
    EXPECT_TRUE(user.sees("enter them again in Settings: e-mail password, AI key."));
    EXPECT_EQ(shop->customers.size(), 1u);
    EXPECT_TRUE(user.sees("Every week"));
}

TEST_F(BackupSettingsTest, nothingIsReplacedWithoutASafetyCopy) {
    shop.addCustomer("Anna");
    finished(shop->exportBackup(shop.path("backup.zip")));
    shop.addCustomer("Bo");
    answerWith(shop.path("backup.zip"));
    User& user = open(view<SettingsPage>());
    user.click("Restore backup");
    user.waitToSee("Replace all data?");
    // A file stands where the folder should be.
    const QString folder = backupsFolder();
    QDir(folder).removeRecursively();
    QFile file(folder);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.close();
    user.click("Restore");
    user.waitToSee("Restore failed: ");
    EXPECT_EQ(shop->customers.size(), 2u);
    user.click("Erase all data");
    user.click("Erase");
    user.waitToSee("The safety copy could not be saved");
    user.click("Cancel");
    EXPECT_EQ(shop->customers.size(), 2u);
    file.remove();
}

TEST_F(BackupSettingsTest, everythingIsWrittenAsSpreadsheets) {
    User& user = open(view<SettingsPage>());
    user.click("Export spreadsheets");
    user.waitToSee("Saved 9 spreadsheet files in ");
    user.waitFor([&] { return handed.size() == 9; });
    EXPECT_TRUE(QFile::exists(handed[8]));
}

TEST_F(BackupSettingsTest, aSecondFolderCanBeChosenAndLeft) {
    User& user = open(view<SettingsPage>(), {800, 600});
    answerWith("/Volumes/Backup/Quelmo");
    user.click("Choose folder");
    user.waitToSee("/Volumes/Backup/Quelmo");
    user.screenshot("settings-backup-narrow");
    user.click("Stop copying");
    user.waitToSee("No folder chosen.");
}
