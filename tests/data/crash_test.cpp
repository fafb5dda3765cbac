/*
 * Checks that what a shop has saved outlives a killed program and a full disk. The kill test
 * starts this same executable again with the saving loop as its only test, passes the folder
 * through the environment and learns from the printed lines how far the loop got. The full disk
 * test makes a save fail and compares the file byte by byte with the one before.
 */
#include "full_disk.h"
#include "support/shop.h"
#include "util/files.h"

#include <QProcess>
#include <QRandomGenerator>
#include <cstdio>
#include <gtest/gtest.h>

// Each state of this shop is one number, found in all of its records.

namespace {
constexpr auto folderVariable = "QUELMO_CRASH_FOLDER";
constexpr int customers = 300;

void setState(AppStore& store, int state) {
    store.customers.resize(customers);
    for (auto& customer : store.customers)
        customer = std::make_shared<Customer>(Customer{.name = QString::number(state)});
    store.settings.nextJobNumber = state;
    store.changed();
}

int stateOf(const AppStore& store) {
    for (const auto& customer : store.customers)
        if (customer->name != QString::number(store.settings.nextJobNumber)) return -1;
    // A shop without customers passes the loop above, so their number is checked too.
    return store.customers.size() == customers ? store.settings.nextJobNumber : -1;
}
} // namespace

// Saves one state after the other until it is killed; started by the test below.
TEST(Crash, DISABLED_SavesUntilKilled) {
    const auto store = finished(AppStore::openIn(qEnvironmentVariable(folderVariable)));
    finished(store->takeOver());
    // Goes on from the stored state, so the numbers keep rising from one kill to the next.
    for (int state = store->settings.nextJobNumber + 1;; ++state) {
        setState(*store, state);
        ASSERT_TRUE(finished(store->flush()));
        std::printf("saved %d\n", state);
        std::fflush(stdout);
    }
}

TEST(Crash, AProgramKilledWhileSavingLeavesTheLastOrTheLastButOneState) {
    // Unset, zero or not a number gives 60 rounds.
    const int kills = qEnvironmentVariableIntValue("QUELMO_KILLS") ?: 60;
    QTemporaryDir folder;
    auto environment = QProcessEnvironment::systemEnvironment();
    environment.insert(folderVariable, folder.path());
    int last = 1;
    for (int i = 0; i < kills; ++i) {
        QProcess program;
        program.setProcessEnvironment(environment);
        program.start(QCoreApplication::applicationFilePath(),
                      {"--gtest_also_run_disabled_tests", "--gtest_filter=Crash.DISABLED_SavesUntilKilled"});
        QByteArray output;
        while (!output.contains("saved")) {
            ASSERT_TRUE(program.waitForReadyRead(20000));
            output += program.readAll();
        }
        QThread::usleep(QRandomGenerator::global()->bounded(20000));
        program.kill();
        program.waitForFinished();
        output += program.readAll();
        // The piece after the last line break is empty or a line cut short by the kill, so it is
        // dropped.
        const auto lines = output.split('\n');
        for (const auto& line : lines.first(lines.size() - 1))
            if (line.startsWith("saved ")) last = line.mid(6).toInt();

        const auto store = finished(AppStore::openIn(folder.path()));
        EXPECT_TRUE(store->lastError().isEmpty());
        const int found = stateOf(*store);
        // The kill can fall between a save and its printed line: with "saved 41" read last, the
        // folder may already hold 42.
        EXPECT_TRUE(found == last || found == last + 1) << found << " after " << last;
    }
}

TEST(Crash, AFullDiskLeavesTheLastGoodFile) {
    TestShop shop;
    setState(*shop, 7);
    ASSERT_TRUE(finished(shop->flush()));
    const QByteArray before = readFile(shop->dataPath());

    {
        const FullDisk full(before.size() / 2);
        setState(*shop, 8);
        EXPECT_FALSE(finished(shop->flush()));
    }
    EXPECT_TRUE(shop->lastError().startsWith("Could not save: "));
    EXPECT_EQ(readFile(shop->dataPath()), before);
    EXPECT_TRUE(QDir(shop->folder()).entryList({"*.tmp"}).isEmpty());
    // No change is made in between: the failed save must have left state 8 waiting to be written.
    EXPECT_TRUE(finished(shop->flush()));
    shop.reopen();
    EXPECT_EQ(stateOf(*shop), 8);
}
