#include "json_shop.h"
#include "network/folder_files.h"
#include "network/main_link.h"
#include "support/wait.h"
#include "util/files.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct JournalFile {
    QTemporaryDir folder;
    FolderFiles files{folder.path()};
    QString path = folder.filePath("shop_journal.jsonl");

    std::unique_ptr<Journal> open(bool hasMembers = true) {
        return finished(Journal::open(files, hasMembers));
    }
    std::string text() const { return readFile(path).toStdString(); }
};

RecordChange change(const std::string& id, Time at = Time::now()) {
    return {.col = "items", .id = id, .record = Json{{"id", id}}, .at = at, .device = "d"};
}

} // namespace

TEST(Journal, KeepsEveryChangeWithItsNumber) {
    JournalFile file;
    const Time at = Time::now();
    {
        const auto journal = file.open(false);
        EXPECT_EQ(journal->lastSeq(), 0);
        journal->add({change("a", at), change("b")});
        journal->add({{.col = "items", .id = "a"}});
        ASSERT_TRUE(finished(journal->write()));
    }
    const auto journal = file.open();
    EXPECT_EQ(journal->lastSeq(), 3);
    EXPECT_TRUE(journal->has("d", {"items", "a"}, at));
    EXPECT_FALSE(journal->has("e", {"items", "a"}, at));
    EXPECT_TRUE(journal->versionAt({"items", "a"}, 2));
    EXPECT_FALSE(journal->versionAt({"items", "a"}, 3)); // deleted
    EXPECT_EQ(journal->since(1).size(), 2u);
    EXPECT_TRUE(journal->reachesBackTo(1));
    EXPECT_FALSE(journal->reachesBackTo(0) || journal->reachesBackTo(4));
}

TEST(Journal, WhatACrashHalfWroteNeverHappened) {
    JournalFile file;
    {
        const auto journal = file.open(false);
        journal->add({change("a")});
        journal->add({change("b"), change("c")}); // written together
        ASSERT_TRUE(finished(journal->write()));
    }
    const std::string whole = file.text();
    for (size_t cut = 2; cut < 60; cut += 7) {
        writeFile(file.path, QByteArray::fromStdString(whole.substr(0, whole.size() - cut)));
        EXPECT_EQ(file.open()->lastSeq(), 1);
    }
}

TEST(Journal, ADamagedOneBeginsAnewForEverybody) {
    JournalFile file;
    {
        const auto journal = file.open(false);
        for (const char* id : {"a", "b", "c"}) journal->add({change(id)});
        ASSERT_TRUE(finished(journal->write()));
    }
    std::string text = file.text();
    text[text.find("\"b\"")] = '\xff';
    writeFile(file.path, QByteArray::fromStdString(text));
    const auto journal = file.open();
    EXPECT_TRUE(journal->latest({"items", "a"}) && journal->latest({"items", "c"}));
    EXPECT_FALSE(journal->latest({"items", "b"}));
    EXPECT_FALSE(journal->reachesBackTo(3));
    EXPECT_TRUE(journal->reachesBackTo(journal->lastSeq()));

    QFile::remove(file.path);
    EXPECT_GT(file.open(true)->lastSeq(), 1'000'000'000'000);
}

TEST(Journal, OldVersionsGoAMonthAfterTheNextOne) {
    JournalFile file;
    const auto journal = file.open(false);
    const Time now = Time::now();
    journal->add({change("a", now - std::chrono::hours(24 * 90)),
                  change("a", now - std::chrono::hours(24 * 40)),
                  change("a", now - std::chrono::hours(24 * 35)), change("a", now)});
    finished(journal->prune(now));
    ASSERT_EQ(journal->all().size(), 2u); // somebody away since then may have changed it
    EXPECT_EQ(journal->all()[0].seq, 3);
}

TEST(MainLink, LostDataNeverCountsAsDeleted) {
    JournalFile file;
    LinkState state{.role = LinkRole::main, .deviceId = "main"};
    LinkStateFile stateFile(file.files, state);
    JsonShop shop(readJson(R"({"items":[{"id":"a"}]})"));
    finished(MainLink(shop, file.files, state, stateFile).start());
    JsonShop empty;
    empty.lost = true;
    const std::string before = file.text();
    EXPECT_THROW(finished(MainLink(empty, file.files, state, stateFile).start()), ShopFormatError);
    EXPECT_EQ(file.text(), before);
}
