#include "data/archive.h"
#include "data/sign_of_life.h"
#include "full_disk.h"
#include "support/shop.h"
#include "util/files.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <zip.h>

using namespace std::chrono_literals;

namespace {
constexpr auto emptyShop = R"({"customers":[]})";

struct Entry {
    QByteArray name, content;
    bool link = false;
};

// An archive as a stranger may have made it.
QString archive(const TestShop& shop, const QList<Entry>& entries) {
    const QString path = shop.path("given.zip");
    QFile::remove(path);
    int error = 0;
    zip_t* zip = zip_open(path.toUtf8(), ZIP_CREATE, &error);
    for (const Entry& entry : entries) {
        // Added under a name that is free: libzip itself refuses duplicates.
        zip_source_t* content = zip_source_buffer(zip, entry.content.data(), size_t(entry.content.size()), 0);
        const QByteArray unique =
            QByteArray::number(zip_get_num_entries(zip, 0)).leftJustified(entry.name.size(), '#');
        const auto index = zip_uint64_t(zip_file_add(zip, unique, content, 0));
        if (entry.link)
            zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX,
                                             zip_uint32_t(S_IFLNK | 0777) << 16);
    }
    zip_close(zip);
    QByteArray bytes = readFile(path);
    for (qsizetype i = 0; i < entries.size(); ++i)
        bytes.replace(QByteArray::number(i).leftJustified(entries[i].name.size(), '#'), entries[i].name);
    writeFile(path, bytes);
    return path;
}

QStringList mediaOf(const TestShop& shop) { return QDir(shop->mediaDir()).entryList(QDir::Files); }

QString refusalOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

void addPhoto(TestShop& shop, const char* content) {
    const Ref<Job> job = shop->jobs.emplace_back(std::make_shared<Job>(Job{.unlockCode = "1234"}));
    finished(shop->addPhoto(job, content, "jpg"));
}
} // namespace

TEST(Backup, BringsDataAndMediaBack) {
    TestShop shop;
    shop.addCustomer("Ada");
    addPhoto(shop, "photo");
    const QString path = finished(shop->safetyCopy(shop->folder()));
    EXPECT_EQ(QFileInfo(path).fileName(), "quelmo-before-restore-2026-03-05_100000.zip");
    EXPECT_EQ(QFileInfo(path).permissions() & 0x0077, 0);
    EXPECT_FALSE(shop->settings.lastBackupAt);
    const QStringList media = mediaOf(shop);

    shop->customers.clear();
    addPhoto(shop, "later");
    finished(shop->importBackup(path));
    EXPECT_EQ(shop->customers.at(0)->name, "Ada");
    EXPECT_EQ(shop->jobs.at(0)->unlockCode, "1234");
    EXPECT_EQ(mediaOf(shop), media);
    shop.reopen();
    EXPECT_EQ(shop->customers.size(), 1u);
    EXPECT_TRUE(QDir(shop->folder()).entryList({"media.*"}).isEmpty());
}

TEST(Backup, LeavesSecretsOutAndCountsAsTheLastOne) {
    TestShop shop;
    addPhoto(shop, "photo");
    shop->settings.smsKey = "secret";
    shop->settings.lastAutoBackupAt = shop.now - 24h * 8;
    EXPECT_TRUE(shop->backupDue());
    finished(shop->exportBackup(shop.path("b.zip")));
    EXPECT_FALSE(shop->backupDue());
    EXPECT_EQ(shop->lastAnyBackupAt(), shop.now);
    shop.now = shop.now + 24h * 7 + 1s;
    EXPECT_TRUE(shop->backupDue());

    const QByteArray document = documentOf(shop.path("b.zip"), Document::first);
    EXPECT_FALSE(document.contains("secret") || document.contains("1234"));
    EXPECT_TRUE(document.startsWith("{\n  \"app\": \"Quelmo Technician Console\",\n  \"schema\": 1,\n"));
    EXPECT_TRUE(document.contains("\n  \"orders\": [],\n"));
    EXPECT_EQ(finished(AppStore::backupOrigin(shop.path("b.zip")))->id, shop->deviceId());
    EXPECT_EQ(finished(AppStore::backupSavedAt(shop.path("b.zip"))), shop->savedAt());
    EXPECT_FALSE(finished(AppStore::backupOrigin(shop.path("device.id"))));
}

TEST(Backup, TakesFromAStrangersArchiveOnlyWhatBelongsToABackup) {
    TestShop shop;
    addPhoto(shop, "old");
    const QString path = archive(shop, {{"data.json", emptyShop},
                                        {"media/p1.jpg", "1"},
                                        {"media\\p2.jpg", "2"},
                                        {"media/p1.jpg", "again"},
                                        {"media/.hidden", "x"},
                                        {"media/../../escaped", "x"},
                                        {"/media/absolute", "x"},
                                        {"media/sub/p3.jpg", "x"},
                                        {"media/a b.jpg", "x"},
                                        {"media/link", "/etc/passwd", true},
                                        {"other.txt", "x"}});
    finished(shop->importBackup(path));
    EXPECT_EQ(mediaOf(shop), (QStringList{"p1.jpg", "p2.jpg"}));
    EXPECT_EQ(readFile(shop->mediaFile("p1.jpg")), "again");
    EXPECT_TRUE(shop->jobs.empty());
    EXPECT_FALSE(QFile::exists(shop.path("escaped")) || QFile::exists(shop.path("../escaped")));
}

TEST(Backup, ARefusedArchiveChangesNothing) {
    TestShop shop;
    addPhoto(shop, "old");
    finished(shop->flush());
    const QStringList media = mediaOf(shop);

    const QByteArray zeros(100'000, 0);
    const QString good = archive(shop, {{"data.json", emptyShop}, {"media/p1.jpg", zeros}});
    const QByteArray bytes = readFile(good);
    const auto declaring = [&](quint32 size) {
        const quint32 before = quint32(zeros.size());
        return QByteArray(bytes).replace(QByteArray(reinterpret_cast<const char*>(&before), 4),
                                         QByteArray(reinterpret_cast<const char*>(&size), 4));
    };
    const QByteArray noDocument = readFile(archive(shop, {{"Data.json", emptyShop}}));
    const auto withJobs = [&](int count, const QByteArray& job) {
        const QByteArray jobs = (job + ',').repeated(count).chopped(1);
        return readFile(archive(shop, {{"data.json", R"({"customers":[],"jobs":[)" + jobs + "]}"}}));
    };
    const QByteArray noShop = readFile(archive(shop, {{"data.json", R"({"customers":{}})"}}));
    const QByteArray strictField = readFile(archive(
        shop, {{"data.json", R"({"customers":[],"appointments":[{"minutes":"x"}]})"}, {"media/a", "a"}}));
    struct Case {
        QByteArray archive;
        QString refusal; // empty: any
    };
    const QString tooLarge = "The backup contains a file that is too large.";
    for (const Case& c : {Case{declaring(10), tooLarge},
                          {declaring(536'870'913), tooLarge},
                          {declaring(200'000), ""},
                          {noDocument, "Not a Quelmo backup file"},
                          {noShop, "Not a Quelmo backup file"},
                          {withJobs(2'000'000, "{}"), "The backup holds too many empty records."},
                          {withJobs(1, R"({"notes":[)" + QByteArray("{},").repeated(2'000'000) + "{}]}"),
                           "The backup holds too many empty records."},
                          {withJobs(500'000, R"({"id":"","number":"","technician":"","problem":""})"),
                           "The backup holds too many empty records."},
                          {strictField, ""},
                          {bytes.left(bytes.size() / 2), ""},
                          {"nonsense", ""},
                          {"", ""}}) {
        writeFile(shop.path("bad.zip"), c.archive);
        const QString refusal = refusalOf([&] { finished(shop->importBackup(shop.path("bad.zip"))); });
        EXPECT_FALSE(refusal.isEmpty());
        if (!c.refusal.isEmpty()) {
            EXPECT_EQ(refusal, c.refusal);
        }
        EXPECT_EQ(shop->jobs.size(), 1u);
        EXPECT_EQ(mediaOf(shop), media);
        EXPECT_TRUE(QDir(shop->folder()).entryList({"media.*"}).isEmpty());
    }
}

TEST(Backup, AFailureAmongTheMediaPutsTheOldOnesBack) {
    TestShop shop;
    addPhoto(shop, "old");
    const QStringList media = mediaOf(shop);
    QDir().mkpath(shop->mediaFile("taken") + "/x"); // a folder stands where a file is to go
    const QString path = archive(shop, {{"data.json", emptyShop}, {"media/a", "a"}, {"media/taken", "b"}});
    EXPECT_ANY_THROW(finished(shop->importBackup(path)));
    EXPECT_EQ(shop->jobs.size(), 1u);
    EXPECT_EQ(mediaOf(shop), media);
}

TEST(Backup, ARestoreThatWasCutOffLosesNoMedia) {
    TestShop shop;
    addPhoto(shop, "old");
    const QString name = shop->jobs[0]->photos[0].file;
    finished(shop->flush());
    QDir().mkpath(shop.path("media.before-restore-1"));
    QFile::rename(shop->mediaFile(name), shop.path("media.before-restore-1/" + name));
    writeFile(shop.path("media.before-restore-1/unknown.jpg"), "of a customer who has gone");
    shop.reopen();
    EXPECT_EQ(readFile(shop->mediaFile(name)), "old");
    EXPECT_EQ(mediaOf(shop), QStringList(name));
    EXPECT_TRUE(QDir(shop->folder()).entryList({"media.*"}).isEmpty());
}

TEST(Backup, WhatAKilledRestoreUnpackedGoesUnlessItStillLives) {
    TestShop shop;
    const QString folder = shop.path("media.restore-1");
    QDir().mkpath(folder);
    writeFile(folder + "/a.jpg", "a");
    {
        SignOfLife restoring;
        restoring.show(folder);
        shop.reopen();
        finished(shop->flush());
        EXPECT_TRUE(QFile::exists(folder + "/a.jpg"));
    }
    shop.reopen();
    EXPECT_TRUE(comesTrue([&] { return !QFile::exists(folder); }));
}

TEST(Backup, TheNextOneRemovesWhatWasCutOffLongAgo) {
    TestShop shop;
    const QDateTime yesterday = QDateTime::currentDateTime().addDays(-1).addSecs(-60);
    for (const char* name : {"quelmo-before-restore-1.zip", "quelmo-before-restore-2.zip.part",
                             "quelmo-before-restore-2.zip.part.a1B2c3", "other.zip.part"}) {
        writeFile(shop.path(name), "x");
        QFile file(shop.path(name));
        ASSERT_TRUE(file.open(QFile::ReadWrite));
        ASSERT_TRUE(file.setFileTime(yesterday, QFile::FileModificationTime));
    }
    writeFile(shop.path("quelmo-backup-3.zip.part"), "somebody writes it");
    finished(shop->exportBackup(shop.path("new.zip")));
    EXPECT_EQ(QDir(shop->folder()).entryList({"*.zip*"}),
              (QStringList{"new.zip", "other.zip.part", "quelmo-backup-3.zip.part",
                           "quelmo-before-restore-1.zip"}));
}

TEST(Backup, AFailedOneLeavesTheGoodOneOfItsName) {
    TestShop shop;
    addPhoto(shop, "photo");
    const QString path = shop.path("b.zip");
    finished(shop->exportBackup(path));
    const QByteArray before = readFile(path);
    {
        const FullDisk full(before.size() / 2);
        EXPECT_ANY_THROW(finished(shop->exportBackup(path)));
        EXPECT_ANY_THROW(finished(shop->safetyCopy(shop->folder())));
    }
    EXPECT_EQ(readFile(path), before);
    EXPECT_EQ(QDir(shop->folder()).entryList({"*.zip*"}), QStringList("b.zip"));
}

TEST(Backup, TwoInOneSecondAreTwoFiles) {
    TestShop shop;
    addPhoto(shop, "photo");
    auto first = shop->safetyCopy(shop->folder()), second = shop->safetyCopy(shop->folder());
    finished(std::move(first));
    finished(std::move(second));
    finished(shop->safetyCopy(shop->folder()));
    EXPECT_EQ(QDir(shop->folder()).entryList({"quelmo-before-*"}),
              (QStringList{"quelmo-before-restore-2026-03-05_100000-2.zip",
                           "quelmo-before-restore-2026-03-05_100000-3.zip",
                           "quelmo-before-restore-2026-03-05_100000.zip"}));
}

TEST(Backup, APictureThatItBroughtBackStaysThoughItWasDeletedBefore) {
    TestShop shop;
    addPhoto(shop, "photo");
    const QString path = finished(shop->safetyCopy(shop->folder()));
    auto running = shop->exportBackup(shop.path("other.zip"));
    shop->removePhoto(shop->jobs[0], shop->jobs[0]->photos[0]);
    finished(shop->importBackup(path));
    finished(std::move(running));
    finished(shop->flush());
    EXPECT_EQ(readFile(shop->mediaFile(shop->jobs[0]->photos[0].file)), "photo");
}

TEST(Backup, OneThatIsWrittenDuringARestoreHasAllItsPictures) {
    TestShop shop;
    addPhoto(shop, "photo");
    const QString small = finished(shop->safetyCopy(shop->folder()));
    for (int i = 0; i < 50; ++i)
        finished(shop->addPhoto(shop->jobs[0], QByteArray(1'000'000, char('a' + i % 26)), "jpg"));
    auto running = shop->exportBackup(shop.path("large.zip"));
    finished(shop->importBackup(small));
    finished(std::move(running));
    EXPECT_EQ(mediaOf(shop).size(), 1);
    finished(shop->importBackup(shop.path("large.zip")));
    EXPECT_EQ(shop->jobs[0]->photos.size(), 51);
    EXPECT_EQ(mediaOf(shop).size(), 51);
}

TEST(Backup, ABareDocumentLeavesTheMediaAlone) {
    TestShop shop;
    addPhoto(shop, "old");
    writeFile(shop.path("b.JSON"), R"({"customers":[{"name":"Bo"}],"savedAt":"2025-01-02T03:04:05"})");
    EXPECT_EQ(finished(AppStore::backupSavedAt(shop.path("b.JSON"))), Time::local(2025, 1, 2, 3, 4, 5));
    finished(shop->importBackup(shop.path("b.JSON")));
    EXPECT_EQ(shop->customers.at(0)->name, "Bo");
    EXPECT_EQ(mediaOf(shop).size(), 1);
}
