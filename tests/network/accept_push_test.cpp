#include "cases.h"
#include "json_shop.h"
#include "support/wait.h"

#include <gtest/gtest.h>

namespace {
AcceptResult accept(JsonShop& shop, const Journal& journal, GivenNumbers& numbers, Push push) {
    NoFiles files;
    Fingerprints known;
    known.diff(shop.all());
    return finished(acceptPush(shop, known, journal, numbers, std::move(push), files));
}
} // namespace

TEST(AcceptPush, AnswersEveryPushAlike) {
    for (const Json& c : casesOf("accept")) {
        NoFiles files;
        const auto journal = finished(Journal::open(files, false));
        JsonShop shop(at(c, "data"));
        GivenNumbers numbers;
        const auto result = accept(shop, *journal, numbers, {readChanges(at(c, "push")), "member"});
        journal->add(result.changes);

        const auto expect = [&](const char* key, const Json& found) {
            EXPECT_EQ(canonical(found), canonical(at(c, key))) << *textAt(c, "name") << ": " << key;
        };
        expect("changes", readJson(textOf(journal->since(0))));
        expect("ack", result.ack);
        expect("rejected", result.rejected);
        expect("numbered", result.numbered.empty() ? Json::object() : Json(result.numbered));
        expect("toSend", result.toSend);
        Json counters = Json::object();
        for (const auto& [key, value] : shop[{"settings", "settings"}].items())
            if (isCounterKey(key)) counters[key] = value;
        expect("counters", counters);

        // The same push again changes nothing.
        const auto again = accept(shop, *journal, numbers, {readChanges(at(c, "push")), "member"});
        if (result.rejected.empty()) {
            EXPECT_TRUE(again.fresh.empty());
        }
        EXPECT_EQ(again.ack, result.ack);
    }
}

// The job keeps one of them, and no text names a number that nobody can look up.
TEST(AcceptPush, TwoComputersIssueOneInvoice) {
    const Json before = readJson(R"({"id":"j","number":"J-1","createdAt":"2025-01-02T10:00:00.000"})");
    Json own = before, theirs = before;
    own["invoiceNumber"] = "INV-1";
    theirs["invoiceNumber"] = "T-AB12-1";
    theirs["notes"] = readJson(R"([{"text":"Invoice T-AB12-1 issued"}])");
    const auto change = [&](const Json& record, int second) {
        return RecordChange{.col = "jobs",
                            .id = "j",
                            .record = record,
                            .at = Time::local(2025, 1, 2, 10, 0, second),
                            .from = Version(before)};
    };
    JsonShop shop(readJson(R"({"settings":{"nextInvoiceNumber":2,"invoicePrefix":"INV"}})"));
    shop.set({"jobs", "j"}, own);
    NoFiles files;
    const auto journal = finished(Journal::open(files, false));
    journal->add({change(own, 2)});
    GivenNumbers numbers;
    const auto result = accept(shop, *journal, numbers, {{change(theirs, 1)}, "member"});
    ASSERT_EQ(result.changes.size(), 1u);
    const Json record = result.changes[0].record.json();
    EXPECT_EQ(plainText(at(record, "invoiceNumber")), "INV-1");
    EXPECT_EQ(plainText(record["notes"][0]["text"]), "Invoice INV-1 issued");
    EXPECT_TRUE(result.fresh.empty());
}

// The goods of one delivery came once, whether their article comes with the same push or with another one.
TEST(AcceptPush, TwoComputersBookOneDelivery) {
    for (const bool together : {true, false}) {
        const Json bought = readJson(R"({"id":"p","by":"Ann","lines":[{"itemId":"i","qty":10.0}]})");
        const Json before = readJson(R"({"id":"i","stock":3})"), after = readJson(R"({"id":"i","stock":13})");
        Json again = bought;
        again["by"] = "Bo";
        const RecordChange purchase{.col = "purchases",
                                    .id = "p",
                                    .record = again,
                                    .at = Time::local(2025, 1, 2, 10, 0, 1),
                                    .from = Version()};
        const RecordChange article{.col = "items",
                                   .id = "i",
                                   .record = after,
                                   .at = Time::local(2025, 1, 2, 10, 0, 2),
                                   .from = Version(before)};
        JsonShop shop;
        shop.set({"purchases", "p"}, bought);
        shop.set({"items", "i"}, after);
        NoFiles files;
        const auto journal = finished(Journal::open(files, false));
        GivenNumbers numbers;
        const auto push = [&](std::vector<RecordChange> changes) {
            const auto result = accept(shop, *journal, numbers, {std::move(changes), "member"});
            journal->add(result.changes);
            for (const auto& change : result.changes) shop.set(change.key(), change.record.json());
            return result.bookedTwice.size();
        };
        if (together)
            EXPECT_EQ(push({purchase, article}), 1u);
        else {
            EXPECT_EQ(push({purchase}), 1u);
            push({article});
        }
        EXPECT_EQ(wholeAt(shop[{"items", "i"}], "stock"), 13);
        EXPECT_TRUE(same(shop[{"purchases", "p"}], bought));
        // The answer was lost, and all of it comes again.
        EXPECT_EQ(push({purchase, article}), 0u);
        EXPECT_EQ(wholeAt(shop[{"items", "i"}], "stock"), 13);
    }
}

// One that was deleted there before: by somebody else, or by a computer that had forgotten it in a crash.
TEST(AcceptPush, APurchaseIsDeletedTwice) {
    const Json bought = readJson(R"({"id":"p","by":"Ann","lines":[{"itemId":"i","qty":10.0}]})");
    const Json before = readJson(R"({"id":"i","stock":13})"), after = readJson(R"({"id":"i","stock":3})");
    const auto deleted = [&](int second) {
        const Time at = Time::local(2025, 1, 2, 10, 0, second);
        return std::vector<RecordChange>{
            {.col = "purchases", .id = "p", .at = at, .from = Version(bought)},
            {.col = "items", .id = "i", .record = after, .at = at, .from = Version(before)}};
    };
    JsonShop shop;
    shop.set({"purchases", "p"}, bought);
    shop.set({"items", "i"}, before);
    NoFiles files;
    const auto journal = finished(Journal::open(files, false));
    GivenNumbers numbers;
    for (const int second : {1, 2, 2}) { // the last one is the second once more: its answer was lost
        const auto result = accept(shop, *journal, numbers, {deleted(second), "member"});
        journal->add(result.changes);
        for (const auto& change : result.changes) shop.set(change.key(), change.record.json());
        EXPECT_EQ(wholeAt(shop[{"items", "i"}], "stock"), 3);
        EXPECT_TRUE(shop.keys("purchases").empty());
    }
}
