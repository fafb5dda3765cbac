#include "models/big_json.h"
#include "support/shop.h"
#include "util/files.h"

#include <QFileInfo>
#include <gtest/gtest.h>
#include <random>

using namespace std::chrono_literals;

namespace {
Ref<Job> storedJob(AppStore& store, const QString& number) {
    const Ref<Job> job = store.jobs.emplace_back(std::make_shared<Job>(Job{.number = number}));
    store.changed();
    return job;
}

QString text(const QString& path) { return QString::fromUtf8(readFile(path)); }
} // namespace

TEST(Store, AFirstStartWritesNothingUntilSomethingChanges) {
    TestShop shop;
    EXPECT_FALSE(QFile::exists(shop->dataPath()));
    EXPECT_FALSE(shop->deviceId().isEmpty());
    const QString id = shop->deviceId();
    storedJob(*shop, "QM-1");
    shop.reopen();
    EXPECT_EQ(shop->jobs.at(0)->number, "QM-1");
    EXPECT_EQ(shop->deviceId(), id);
    EXPECT_EQ(QFileInfo(shop->dataPath()).permissions() & 0x0077, 0); // nobody else may read it
}

TEST(Store, ABurstOfChangesIsWrittenOnceAndToldAtOnce) {
    TestShop shop;
    int told = 0;
    const auto listening = shop->listen([&] { ++told; });
    for (int i = 0; i < 5; ++i) shop->changed();
    EXPECT_EQ(told, 5);
    EXPECT_FALSE(QFile::exists(shop->dataPath()));
    EXPECT_TRUE(comesTrue([&] { return QFile::exists(shop->dataPath()); }));
    EXPECT_TRUE(text(shop->dataPath()).contains(":1\",\"settings\"")); // the run's first write
}

TEST(Store, ABurstThatNeverEndsIsWrittenToo) {
    TestShop shop;
    const auto isWritten = [&] {
        shop->changed();
        return QFile::exists(shop->dataPath());
    };
    EXPECT_TRUE(comesTrue(isWritten, 10000));
}

TEST(Store, ListenersNeverSeeHalfAnOperation) {
    TestShop shop;
    const auto checkIn = shop->addSelfCheckIn({.name = "Ida Holm", .phone = "12345678"});
    int told = 0;
    const auto listening = shop->listen([&] {
        ++told;
        EXPECT_TRUE(shop->waitingSelfCheckIns().empty());
        for (const Ref<Job>& job : shop->jobs)
            EXPECT_EQ(job->invoiceNumber.has_value(), !isOpen(job->status));
    });
    const Ref<Job> job = shop->confirmSelfCheckIn(checkIn);
    shop->addLine(job, {.description = "Labour", .qty = 1, .unitPrice = 200});
    shop->handOver(job, Payment{.amount = 200, .method = "Card"});
    EXPECT_EQ(told, 3);
}

TEST(Store, AChangeDuringAWriteIsWrittenAfterIt) {
    TestShop shop;
    storedJob(*shop, "first");
    const auto running = shop->flush();
    storedJob(*shop, "second");
    EXPECT_TRUE(finished(shop->flush()));
    EXPECT_TRUE(text(shop->dataPath()).contains("second"));
}

TEST(Store, StoredRecordsAreFoundForTheCopiesThatScreensHold) {
    TestShop shop;
    const auto held = storedJob(*shop, "QM-1");
    shop.replaceRecords();
    shop->logMessage(held, "Ready", "SMS");
    EXPECT_TRUE(held->notes.isEmpty());
    EXPECT_EQ(shop->job(held->id)->notes.last().text, "Message to customer (SMS): Ready");
}

TEST(Store, UnreadableFilesAreSetAsideAndRemembered) {
    for (const QByteArray bad :
         {"[]", "{\"jobs\":[{\"id\":\"x\"}", "", "{\"jobs\":[{}],\"appointments\":[{\"minutes\":\"30\"}]}",
          "\xff\xfe\0\x01"}) {
        TestShop shop;
        writeFile(shop->dataPath(), bad);
        shop.reopen();
        EXPECT_TRUE(shop->jobs.empty());
        EXPECT_TRUE(shop->lastError().startsWith("Data file could not be read and was set aside: "));
        const auto copies = QDir(shop->folder()).entryList({"quelmo_data.json.unreadable-*"});
        ASSERT_EQ(copies.size(), 1);
        EXPECT_EQ(readFile(shop.path(copies[0])), bad);

        storedJob(*shop, "new");
        shop.reopen();
        EXPECT_TRUE(shop->lastError().isEmpty());
        EXPECT_TRUE(shop->dataWasLost());
        shop->startAfresh();
        EXPECT_TRUE(QFile::exists(shop.path("data.lost"))); // until the new state is on the disk
        shop.reopen();
        EXPECT_FALSE(shop->dataWasLost());
    }
}

TEST(Store, AnUnreadableFileIsCopiedOnceUntilItChanges) {
    TestShop shop;
    const auto copies = [&] { return QDir(shop->folder()).entryList({"*.unreadable-*"}).size(); };
    for (const QByteArray bad : {"[1]", "[2]"}) {
        const auto before = copies();
        writeFile(shop->dataPath(), bad);
        for (int i = 0; i < 3; ++i) {
            shop.now = shop.now + 1h;
            shop.reopen();
        }
        EXPECT_EQ(copies(), before + 1);
    }
}

TEST(Store, HalfACopyDoesNotCountAsOne) {
    TestShop shop;
    writeFile(shop->dataPath(), "[1]");
    writeFile(shop->dataPath() + ".unreadable-1.tmp", "[1]");
    shop.reopen();
    EXPECT_EQ(QDir(shop->folder()).entryList({"*.unreadable-*"}).size(), 1);
}

TEST(Store, OneDamagedLetterLosesNothingElse) {
    TestShop shop;
    storedJob(*shop, "QM-1");
    finished(shop->addPhoto(storedJob(*shop, "Bl\u00e5"), "picture", "jpg"));
    finished(shop->flush());
    const QByteArray damaged = readFile(shop->dataPath()).replace("Bl\xc3\xa5", "Bl\xe5");
    writeFile(shop.path("data.lost"), {}); // an earlier version had set it aside
    writeFile(shop->dataPath(), damaged);
    shop.reopen();
    EXPECT_FALSE(shop->dataWasLost());
    EXPECT_TRUE(shop->lastError().isEmpty());
    ASSERT_EQ(shop->jobs.size(), 2u);
    EXPECT_EQ(shop->jobs[1]->number, QString("Bl\ufffd"));
    shop->changed();
    EXPECT_TRUE(finished(shop->flush())); // nobody else has written it
    const auto copies = QDir(shop->folder()).entryList({"quelmo_data.json.unreadable-*"});
    ASSERT_EQ(copies.size(), 1);
    EXPECT_EQ(readFile(shop.path(copies[0])), damaged);
    shop.reopen();
    EXPECT_FALSE(shop->dataWasLost());
    EXPECT_EQ(shop->jobs.size(), 2u);
}

TEST(Store, WorkGoesOnAfterAnotherProgramLeftAnUnreadableFile) {
    TestShop shop;
    storedJob(*shop, "ours");
    finished(shop->flush());
    writeFile(shop->dataPath(), "{");
    storedJob(*shop, "typed");
    EXPECT_FALSE(finished(shop->flush()));
    finished(shop->reload(shop->folder()));
    storedJob(*shop, "later");
    EXPECT_TRUE(finished(shop->flush()));
}

TEST(Store, AMissingDataFileIsWrittenAgainOrToldAtTheStart) {
    TestShop shop;
    finished(shop->addPhoto(storedJob(*shop, "kept"), "picture", "jpg"));
    finished(shop->flush());
    QFile::remove(shop->dataPath());
    finished(shop->reload());
    EXPECT_TRUE(finished(shop->flush()));
    EXPECT_TRUE(text(shop->dataPath()).contains("kept"));

    QFile::remove(shop->dataPath());
    shop.reopen();
    EXPECT_TRUE(shop->dataWasLost());
    EXPECT_EQ(shop->lastError(), "The data file is missing.");
}

TEST(Store, RecordsWithOneIdAreKeptApart) {
    TestShop shop;
    writeFile(shop->dataPath(), R"({"jobs":[{"id":"x","number":"1"},{"id":"x","number":"2"},{"id":"y"}]})");
    shop.reopen();
    shop->addPayment(shop->jobs[1], {.amount = 10});
    EXPECT_EQ(shop->jobs[0]->id, "x");
    EXPECT_TRUE(shop->jobs[0]->payments.isEmpty());
    EXPECT_EQ(shop->jobs[1]->number, "2");
    EXPECT_EQ(shop->jobs[1]->payments.size(), 1);
    EXPECT_EQ(shop->activity[0]->text, "1 record had the id of another one and got a new one");
}

// What is cut off anywhere can't be taken for a smaller shop, and no damage ends the program.
TEST(Store, DamagedTextIsRefusedOrReadWhole) {
    TestShop shop;
    const auto device = shop.addDevice(shop.addCustomer("Åse \"A\" \\"), DeviceType::phone, "[{}]");
    shop->createJob(device->customerId, device->id, "Broken {screen}");
    const std::string whole = shop->toJson();
    for (size_t length = 0; length < whole.size(); length += 7)
        EXPECT_ANY_THROW(ShopDocument::read(BigJson(whole.substr(0, length)))) << length;
    std::mt19937 chance(1);
    for (int i = 0; i < 1000; ++i) {
        std::string damaged = whole;
        for (int n = 0; n < 3; ++n) damaged[chance() % damaged.size()] = "{}[]\",:\\0x\xff"[chance() % 12];
        try {
            ShopDocument::read(BigJson(damaged));
        } catch (const std::exception&) {
        }
    }
}

TEST(Store, AFailedSaveIsToldAndTriedAgain) {
    TestShop shop;
    storedJob(*shop, "kept");
    EXPECT_TRUE(finished(shop->flush()));
    const QTemporaryDir elsewhere;
    const QString backup = finished(shop->safetyCopy(elsewhere.path()));
    QDir().rename(shop->folder(), shop->folder() + "-gone");
    storedJob(*shop, "later");
    EXPECT_FALSE(finished(shop->flush()));
    EXPECT_TRUE(shop->lastError().startsWith("Could not save: "));
    EXPECT_EQ(shop->saveFailures(), 1);
    EXPECT_TRUE(shop->savingFails());
    // Nothing begins the folder anew, which may be on a disk that comes back.
    EXPECT_ANY_THROW(finished(shop->addPhoto(shop->jobs[0], "picture", "jpg")));
    EXPECT_ANY_THROW(finished(shop->importBackup(backup)));
    EXPECT_FALSE(QFile::exists(shop->folder()));
    QDir().rename(shop->folder() + "-gone", shop->folder());
    EXPECT_TRUE(text(shop->dataPath()).contains("kept"));
    bool told = false;
    const auto listening = shop->listen([&] { told = true; });
    finished(shop->lookAfter()); // nobody need change anything
    EXPECT_TRUE(told && !shop->savingFails());
    EXPECT_TRUE(shop->lastError().isEmpty());
    EXPECT_TRUE(text(shop->dataPath()).contains("later"));
}

TEST(Store, ADataFileWrittenByAnotherProgramIsNeverOverwritten) {
    for (const bool appearsOnlyNow : {false, true}) {
        TestShop shop;
        if (!appearsOnlyNow) {
            storedJob(*shop, "ours");
            finished(shop->flush());
        }
        writeFile(shop->dataPath(),
                  R"({"writeId":"other:1","customers":[],"jobs":[{"id":"x","number":"theirs"}]})");

        storedJob(*shop, "unsaved");
        EXPECT_FALSE(finished(shop->flush()));
        EXPECT_TRUE(shop->changedElsewhere());
        EXPECT_THROW(finished(shop->addPhoto(shop->jobs[0], "x", "jpg")), ShopError);

        const size_t here = shop->jobs.size();
        const auto kept = finished(shop->reload(shop->folder()));
        EXPECT_FALSE(shop->readOnly());
        ASSERT_EQ(shop->jobs.size(), 1u);
        EXPECT_EQ(shop->jobs[0]->number, "theirs");
        finished(shop->importBackup(*kept));
        EXPECT_EQ(shop->jobs.size(), here);
    }
}

TEST(Store, CodesOfClosedJobsAreForgottenAndStrangersSignedOut) {
    TestShop shop;
    const auto job = storedJob(*shop, "done");
    shop.change(job).status = JobStatus::collected;
    shop.change(job).unlockCode = "1234";
    shop->signedIn = "Mia";
    shop->changed();
    shop.reopen();
    EXPECT_EQ(shop->jobs[0]->unlockCode, "");
    shop->signedIn = "Mia";
    finished(shop->reload());
    EXPECT_FALSE(shop->signedIn);
}
