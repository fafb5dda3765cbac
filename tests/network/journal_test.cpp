#include "json_shop.h"
#include "network/folder_files.h"
#include "network/main_session.h"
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

// What people sell while a push is decided on stands in a data file that was written meanwhile, but not in
// the changes that the journal got then.
TEST(MainLink, ACrashAfterADecisionLosesNothingSoldMeanwhile) {
    QTemporaryDir folder;
    struct Files : FolderFiles {
        using FolderFiles::FolderFiles;
        Task<> aside(std::function<void()> work) override {
            work();
            if (const auto happen = std::exchange(meanwhile, nullptr)) happen();
            co_return;
        }
        std::function<void()> meanwhile;
    } files{folder.path()};
    const QByteArray key = randomBytes(32);
    LinkState state{.role = LinkRole::main, .deviceId = "main", .keys = LinkKeys::generate().toJson()};
    state.devices["d"] = {.id = "d", .name = "D", .key = key};
    LinkStateFile stateFile(files, state);
    const RecordKey item{"items", "i"};
    const auto stock = [](int count) { return Json{{"id", "i"}, {"name", "Part"}, {"stock", count}}; };
    JsonShop shop(Json{{"items", {stock(10)}}, {"settings", {{"nextJobNumber", 1}}}});
    shop.saver = []() -> Task<bool> { co_return true; };
    std::string dataFile, mark;
    {
        MainLink main(shop, files, state, stateFile);
        finished(main.start());
        std::shared_ptr<MainSession> session;
        struct ToMain : Wire {
            explicit ToMain(std::shared_ptr<MainSession>& session)
                : session(session) {}
            void send(std::string message) override { session->received(std::move(message)); }
            void close() override {}
            std::shared_ptr<MainSession>& session;
        };
        struct ToMember : Wire {
            void send(std::string message) override { messages.push_back(std::move(message)); }
            void close() override {}
            std::vector<std::string> messages;
        };
        const auto heard = std::make_shared<ToMember>();
        session = main.connect(heard);
        session->received(R"({"deviceId":"d"})");
        SealedLine member(std::make_shared<ToMain>(session), key, SealedLine::End::member);
        member.send(
            Frame("hello").with("proto", 2).with("nonce", "n").with("t", Time::now().micros() / 1000));
        ASSERT_TRUE(comesTrue([&] { return main.connected() == 1; }));
        ASSERT_TRUE(member.accept(member.opened(heard->messages.at(0))));

        files.meanwhile = [&] {
            shop.set(item, stock(7));
            mark = main.textTaken();
            dataFile = shop.dataText();
        };
        RecordChange sold = change("i");
        sold.record = stock(9);
        sold.from = stock(10);
        member.send(Frame("push").withText("changes", textOf({sold})));
        ASSERT_TRUE(comesTrue([&] { return shop[item] == stock(6); }));
        session->ended();
        finished(main.stop());
    }
    // Of the journal, only what came of the push got onto the disk.
    const QString path = folder.filePath("shop_journal.jsonl");
    QByteArrayList lines = readFile(path).split('\n');
    while (!lines.isEmpty() && !lines.back().contains("\"device\":\"d\"")) lines.removeLast();
    writeFile(path, lines.join('\n') + '\n');

    JsonShop again(readJson(dataFile));
    again.mark = mark;
    MainLink main(again, files, state, stateFile);
    finished(main.start());
    EXPECT_EQ(again[item], stock(6));
}
