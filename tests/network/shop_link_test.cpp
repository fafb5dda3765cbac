#include "data/archive.h"
#include "data/folders.h"
#include "network/shop_link.h"
#include "support/wait.h"
#include "util/files.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

// The way of a computer through a shop, as the screens drive it.

namespace {
struct Computer {
    QTemporaryDir folder;
    std::unique_ptr<AppStore> store;
    std::unique_ptr<ShopLink> link;
    Computer() { start(); }
    ~Computer() {
        if (link) stop();
    }
    void start() {
        store = finished(AppStore::openIn(folder.path()));
        finished(store->takeOver());
        link = std::make_unique<ShopLink>(*store);
        finished(link->start());
    }
    void stop() {
        finished(link->close());
        finished(store->flush());
        link.reset();
        store.reset();
    }
    QString dataFile() const { return folder.filePath("quelmo_data.json"); }
    bool has(const QString& file) const { return QFile::exists(store->mediaFile(file)); }
};

void join(Computer& bench, Computer& main, QString* digits = nullptr) {
    JoinInvite invite = finished(main.link->addDevice());
    EXPECT_EQ(JoinInvite::fromQr(invite.toQr()), invite);
    invite.addresses = QStringList{"127.0.0.1"};
    auto joining = bench.link->join(invite, "Bench", [&](const QString& shown) {
        if (digits) *digits = shown;
    });
    ASSERT_TRUE(comesTrue([&] { return !main.link->view().joiningName.isEmpty(); }));
    if (digits) EXPECT_EQ(main.link->view().joiningDigits, *digits);
    finished(main.link->answerJoin(true));
    finished(std::move(joining));
    ASSERT_TRUE(comesTrue([&] { return bench.link->view().connection == LinkStatus::connected; }));
}
} // namespace

TEST(ShopLink, AComputerJoinsWorksAndIsRemoved) {
    Computer main, bench;
    const auto customer = main.store->upsertCustomer({.name = "Bo"});
    bench.store->upsertCustomer({.name = "Somebody from before"});

    QString digits;
    join(bench, main, &digits);
    EXPECT_EQ(main.link->view().role, LinkRole::main);
    EXPECT_TRUE(comesTrue([&] { return main.link->view().devices == 1; }));
    // What was here before is kept aside; the shop is the main computer's.
    EXPECT_EQ(QDir(bench.folder.path()).entryList({"quelmo-before-joining-*.zip"}).size(), 1);
    ASSERT_EQ(bench.store->customers.size(), 1u);
    EXPECT_EQ(bench.store->customers[0]->id, customer->id);

    // A job, its real number and its photo.
    const QString job = bench.store->createJob(customer->id, {}, "Broken")->id;
    EXPECT_TRUE(AppStore::isTempNumber(bench.store->job(job)->number));
    finished(bench.store->addPhoto(bench.store->job(job), "picture", "jpg"));
    ASSERT_TRUE(comesTrue([&] { return !AppStore::isTempNumber(bench.store->job(job)->number); }));
    ASSERT_TRUE(comesTrue([&] { return main.store->job(job) && !main.store->job(job)->photos.isEmpty(); }));
    EXPECT_EQ(main.store->job(job)->number, bench.store->job(job)->number);
    EXPECT_TRUE(main.has(main.store->job(job)->photos[0].file));
    finished(main.store->addPhoto(main.store->job(job), "another", "jpg"));
    EXPECT_TRUE(comesTrue([&] {
        const auto& photos = bench.store->job(job)->photos;
        return photos.size() == 2 && bench.has(photos[1].file);
    }));

    const QString unreadable = bench.folder.filePath("quelmo_data.json.unreadable-1");
    writeFile(unreadable, "secrets");
    finished(main.link->removeDevice(QString::fromStdString(main.link->devices().at(0).id)));
    EXPECT_TRUE(comesTrue([&] { return bench.link->view().role == LinkRole::solo; }));
    EXPECT_TRUE(bench.store->jobs.empty());
    EXPECT_EQ(QDir(bench.folder.path()).entryList({"quelmo-before-removal-*.zip"}).size(), 1);
    EXPECT_TRUE(QDir(bench.store->mediaDir()).isEmpty());
    EXPECT_FALSE(QFile::exists(unreadable));
    EXPECT_EQ(main.store->jobs.size(), 1u);
}

TEST(ShopLink, ARemovedComputerKeepsNoSecretsOfTheShop) {
    Computer main, bench;
    main.store->settings.technicians = {"Ann"};
    main.store->settings.staff["Ann"].pinHash = "the hash of a PIN";
    main.store->settings.smtpPassword = "a password";
    const auto backUp = [&](const QString& name) {
        const QString path = backupsFolder() + '/' + name;
        finished(bench.store->exportBackup(path, {.record = false, .secrets = true}));
        return path;
    };
    const auto hasSecrets = [](const QString& backup) {
        const QByteArray document = documentOf(backup, Document::last);
        EXPECT_TRUE(document.contains("Ann")) << backup.toStdString();
        return document.contains("the hash of a PIN") || document.contains("a password");
    };
    bench.store->settings = main.store->settings;
    const QString before = backUp("quelmo-not-saved-before.zip");
    join(bench, main);
    ASSERT_EQ(bench.store->settings.smtpPassword, "a password");
    const QString byItself = backUp("quelmo-not-saved-since.zip"), onPurpose = backUp("quelmo-backup-1.zip");

    finished(main.link->removeDevice(QString::fromStdString(main.link->devices().at(0).id)));
    ASSERT_TRUE(comesTrue([&] { return bench.link->view().role == LinkRole::solo; }));
    EXPECT_TRUE(hasSecrets(before));
    EXPECT_TRUE(hasSecrets(onPurpose));
    EXPECT_FALSE(hasSecrets(byItself));
    const auto kept = QDir(bench.folder.path()).entryInfoList({"quelmo-before-removal-*.zip"}, QDir::Files);
    ASSERT_EQ(kept.size(), 1);
    EXPECT_FALSE(hasSecrets(kept[0].filePath()));
}

// The first attempt still looks for the main computer when the second is given up.
TEST(ShopLink, AnAttemptToJoinIsGivenUpBeforeItsTurn) {
    Computer main, bench;
    JoinInvite invite = finished(main.link->addDevice());
    invite.addresses = QStringList{"127.0.0.1"};
    auto first = bench.link->join(JoinInvite::typed("000000"), "Bench", [](const QString&) {});
    auto second = bench.link->join(invite, "Bench", [](const QString&) {});
    bench.link->cancelJoin();
    EXPECT_THROW(finished(std::move(first)), JoinError);
    EXPECT_THROW(finished(std::move(second)), JoinError);
    EXPECT_TRUE(main.link->view().joiningDigits.isEmpty());
}

TEST(ShopLink, AFullDiskKeepsNoMemberFromEnding) {
    Computer main, bench;
    join(bench, main);
    QDir(bench.folder.path()).mkdir("shop_link.json.tmp"); // nothing can be written there
    EXPECT_NO_THROW(finished(bench.link->close()));
    QDir(bench.folder.path()).rmdir("shop_link.json.tmp");
}

TEST(ShopLink, AMainComputerNeverTakesLostDataForDeleted) {
    Computer main, bench;
    main.store->upsertCustomer({.name = "Bo"});
    finished(main.store->exportBackup(main.folder.filePath("backup.zip")));
    join(bench, main);
    main.stop();
    ASSERT_TRUE(QFile::remove(main.dataFile()));

    // Even when somebody sets the shop up anew and starts again.
    for (int start = 0; start < 2; ++start) {
        main.start();
        EXPECT_TRUE(main.store->dataWasLost());
        EXPECT_FALSE(main.link->view().running);
        main.store->upsertCustomer({.name = "Somebody new"});
        main.stop();
    }
    main.start();
    finished(main.store->importBackup(main.folder.filePath("backup.zip")));
    finished(main.link->start());
    EXPECT_TRUE(main.link->view().running);
    ASSERT_TRUE(comesTrue([&] { return bench.link->view().connection == LinkStatus::connected; }));
    for (const Computer* computer : {&main, &bench}) {
        ASSERT_EQ(computer->store->customers.size(), 1u);
        EXPECT_EQ(computer->store->customers[0]->name, "Bo");
    }
}

// As a system's own backup does: the members know more than the main computer, whose numbers go on.
TEST(ShopLink, AMainComputerPutBackToAnOlderDayHasTheSameShopAsItsMembers) {
    Computer main, bench;
    join(bench, main);
    main.stop();
    const QStringList files{"quelmo_data.json", "shop_journal.jsonl", "shop_link.json"};
    QTemporaryDir older;
    for (const QString& file : files) QFile::copy(main.folder.filePath(file), older.filePath(file));
    main.start();
    main.store->upsertCustomer({.name = "Came after the backup"});
    ASSERT_TRUE(comesTrue([&] { return bench.store->customers.size() == 1; }, 10000));
    bench.stop();
    main.stop();

    for (const QString& file : files) {
        QFile::remove(main.folder.filePath(file));
        QFile::copy(older.filePath(file), main.folder.filePath(file));
    }
    main.start();
    for (int i = 0; i < 20; ++i) main.store->upsertCustomer({.name = "New"});
    finished(main.store->flush());
    bench.start();
    EXPECT_TRUE(comesTrue([&] { return bench.store->customers.size() == 20; }, 10000));
    // What only the member had is kept aside.
    EXPECT_EQ(QDir(bench.folder.path()).entryList({"quelmo-before-full-copy-*.zip"}).size(), 1);
}

TEST(ShopLink, ARemovedComputerGetsNothingMoreEvenWhenTheDiskIsFull) {
    Computer main, bench;
    join(bench, main);
    QDir(main.folder.path()).mkdir("shop_link.json.tmp"); // nothing can be written there
    EXPECT_THROW(finished(main.link->removeDevice(QString::fromStdString(main.link->devices().at(0).id))),
                 FileError);
    EXPECT_TRUE(comesTrue([&] { return bench.link->view().role == LinkRole::solo; }));
    QDir(main.folder.path()).rmdir("shop_link.json.tmp");
}

// The way out when the main computer is gone for good, and what becomes of provisional numbers then.
TEST(ShopLink, AMemberWhoseMainComputerIsGoneGoesOnAloneAndCanBecomeIt) {
    Computer main, bench;
    const QString customer = main.store->upsertCustomer({.name = "Bo"})->id;
    const QString known = main.store->createJob(main.store->customer(customer)->id, {}, "Broken")->number;
    join(bench, main);
    EXPECT_FALSE(finished(bench.link->leave())); // it answers
    main.stop();
    ASSERT_TRUE(comesTrue([&] { return bench.link->view().connection != LinkStatus::connected; }));
    const QString job = bench.store->createJob(customer, {}, "Made while alone")->id;
    bench.store->addNote(bench.store->job(job), "See " + bench.store->job(job)->number, true);
    ASSERT_TRUE(AppStore::isTempNumber(bench.store->job(job)->number));

    const auto copies = [&] {
        return QDir(bench.folder.path()).entryList({"quelmo-before-leaving-*.zip"}, QDir::Files).size();
    };
    // Nothing is left when the backup or the new state can't be written.
    QDir(bench.folder.path()).mkdir("shop_link.json.tmp");
    EXPECT_ANY_THROW(finished(bench.link->leave()));
    QDir(bench.folder.path()).rmdir("shop_link.json.tmp");
    EXPECT_EQ(bench.link->view().role, LinkRole::member);
    EXPECT_TRUE(bench.store->memberClient);

    EXPECT_TRUE(finished(bench.link->leave()));
    EXPECT_GE(copies(), 1);
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(bench.link->view().role, LinkRole::solo);
        ASSERT_EQ(bench.store->jobs.size(), 2u);
        const QString number = bench.store->job(job)->number;
        EXPECT_FALSE(AppStore::isTempNumber(number));
        EXPECT_NE(number, known);
        EXPECT_EQ(bench.store->job(job)->notes.back().text, "See " + number);
        bench.stop();
        bench.start();
    }

    // The old main computer comes back, and is one of the others now.
    main.start();
    EXPECT_EQ(main.store->jobs.size(), 1u);
    EXPECT_EQ(main.link->view().devices, 0u);
    Computer office;
    join(office, bench);
    EXPECT_EQ(bench.link->view().role, LinkRole::main);
    EXPECT_EQ(office.store->jobs.size(), 2u);
    EXPECT_EQ(office.store->job(job)->number, bench.store->job(job)->number);
}

// The program ended when it had just left. Real numbers stay, also those of a shop whose prefix is a T.
TEST(ShopLink, ProvisionalNumbersBecomeRealAtTheNextStart) {
    Computer bench;
    const QString customer = bench.store->upsertCustomer({.name = "Bo"})->id;
    {
        const AppStore::Edit edit(*bench.store);
        for (const char* number : {"T-AB12-7", "T-2026-0001", "T-2026-1000"})
            bench.store->change(bench.store->createJob(customer, {}, "Broken")).number = number;
    }
    bench.stop();
    bench.start();
    EXPECT_FALSE(AppStore::isTempNumber(bench.store->jobs[0]->number));
    EXPECT_EQ(bench.store->jobs[1]->number, "T-2026-0001");
    EXPECT_EQ(bench.store->jobs[2]->number, "T-2026-1000");
}

TEST(ShopLink, ARestoredProvisionalNumberBecomesRealBeforeOthersJoin) {
    Computer bench;
    const QString customer = bench.store->upsertCustomer({.name = "Bo"})->id;
    {
        const AppStore::Edit edit(*bench.store);
        bench.store->change(bench.store->createJob(customer, {}, "Broken")).number = "T-AB12-7";
    }
    finished(bench.store->exportBackup(bench.folder.filePath("backup.zip")));
    Computer main, office;
    finished(main.store->importBackup(bench.folder.filePath("backup.zip")));
    join(office, main);
    EXPECT_FALSE(AppStore::isTempNumber(main.store->jobs[0]->number));
    main.stop();
    main.start();
    EXPECT_FALSE(AppStore::isTempNumber(main.store->jobs[0]->number));
}

TEST(ShopLink, AMainComputerNumbersWhatAMembersBackupBroughtAndTellsTheOthers) {
    Computer main, office;
    const QString customer = main.store->upsertCustomer({.name = "Bo"})->id;
    join(office, main);
    const auto restore = [&] {
        {
            const AppStore::Edit edit(*main.store);
            main.store->change(main.store->createJob(customer, {}, "Broken")).number = "T-AB12-7";
        }
        const QString backup = main.folder.filePath("backup.zip");
        finished(main.store->exportBackup(backup));
        finished(main.store->importBackup(backup));
    };
    const auto isNumbered = [](const Computer& at) {
        return !at.store->jobs.empty() && !AppStore::isTempNumber(at.store->jobs.back()->number);
    };
    restore();
    finished(main.link->numberRestored());
    EXPECT_TRUE(isNumbered(main));
    EXPECT_TRUE(comesTrue([&] { return isNumbered(office); }));
    restore(); // and the program ended just then
    main.stop();
    main.start();
    EXPECT_TRUE(isNumbered(main));
    EXPECT_TRUE(comesTrue([&] { return office.store->jobs.size() == 2 && isNumbered(office); }));
}

TEST(ShopLink, NothingOfAMemberWithoutItsDataReachesTheShop) {
    Computer main, bench;
    main.store->upsertCustomer({.name = "Bo"});
    join(bench, main);
    main.stop();
    const auto waiting = bench.store->upsertCustomer({.name = "Checked in while alone"});
    bench.stop();
    ASSERT_TRUE(QFile::resize(bench.dataFile(), QFileInfo(bench.dataFile()).size() / 2));

    for (int start = 0; start < 2; ++start) {
        bench.start();
        EXPECT_TRUE(bench.store->dataWasLost());
        bench.store->settings.businessName = "Wrong";
        bench.store->upsertCustomer({.name = "Wrong"});
        if (!start) bench.stop();
    }
    main.start();
    const auto alike = [&] {
        return !bench.store->dataWasLost() && main.store->customers.size() == 2 &&
               bench.store->customers.size() == 2;
    };
    EXPECT_TRUE(comesTrue(alike, 40000));
    EXPECT_TRUE(main.store->customer(waiting->id));
    for (const Computer* computer : {&main, &bench}) EXPECT_EQ(computer->store->settings.businessName, "");
}
