#include "cases.h"
#include "data/shop_data.h"
#include "network/fingerprints.h"
#include "network/merge.h"
#include "network/record_problem.h"

#include <gtest/gtest.h>

TEST(LinkedRecords, AreReadWrittenAndNamedAlikeEverywhere) {
    for (const Json& c : casesOf("canonical")) {
        const Json value = readJson(*textAt(c, "text"));
        EXPECT_EQ(jsonText(value), *textAt(c, "written"));
        EXPECT_EQ(canonical(value), *textAt(c, "canonical"));
        EXPECT_EQ(recordId(value), *textAt(c, "recordId"));
    }
    EXPECT_EQ(jsonText(readJson(R"(["\ud83d","\ude00x","\\ud83d","\ud83d\ude00"])")),
              "[\"\uFFFD\",\"\uFFFDx\",\"\\\\ud83d\",\"\U0001F600\"]");
    for (const std::string& text : {std::string("NaN"), std::string("[1e999]"), std::string(100'000, '[')})
        EXPECT_THROW(jsonText(readJson(text)), UnreadableData);
}

TEST(LinkedRecords, AreThoseOfEveryListOfTheShop) {
    const ShopData shop;
    std::vector<std::string> lists;
    ShopData::eachList(shop, [&](const char* name, const auto&) { lists.push_back(name); });
    EXPECT_EQ(std::vector<std::string>(linkedCollections.begin(), linkedCollections.end()), lists);
}

TEST(LinkedRecords, TimesKeepTheirMicroseconds) {
    for (const Json& c : casesOf("times")) {
        const auto time = readMoment(at(c, "text"));
        ASSERT_EQ(time.has_value(), !at(c, "microseconds").is_null()) << c;
        if (!time) continue;
        EXPECT_EQ(time->micros(), wholeAt(c, "microseconds")) << c;
        EXPECT_EQ(writtenMoment(*time), *textAt(c, "written"));
        EXPECT_EQ((RecordChange{.col = "jobs", .id = "j1", .at = *time}.changeKey()),
                  *textAt(c, "changeKey"));
    }
}

TEST(LinkedRecords, ChangesAreReadWithPatience) {
    for (const Json& c : casesOf("changes")) {
        const Json object = readJson(*textAt(c, "text"));
        if (c.contains("fails"))
            EXPECT_THROW(RecordChange::read(object), UnreadableData);
        else
            EXPECT_EQ(RecordChange::read(object).text(), *textAt(c, "written"));
    }
}

TEST(LinkedRecords, WhatChangedIsFound) {
    for (const Json& c : casesOf("diff")) {
        Fingerprints known;
        known.diff(recordsOf(at(c, "before")));
        const auto changes = known.diff(known.withDeleted(recordsOf(at(c, "after"))));
        Json found = Json::array();
        for (const auto& change : changes)
            found.push_back({{"col", change.key.col},
                             {"id", change.key.id},
                             {"json", change.now.json()},
                             {"previous", change.before.json()}});
        EXPECT_EQ(canonical(found), canonical(at(c, "changes"))) << *textAt(c, "name");
        EXPECT_TRUE(known.diff(known.withDeleted(recordsOf(at(c, "after")))).empty());
    }
}

TEST(LinkedRecords, TwoVersionsBecomeOne) {
    const Json cases = casesOf("merge");
    EXPECT_GT(cases.size(), 100u);
    for (const Json& c : cases) {
        const auto side = [&](const char* record, const char* time) {
            return Side{at(c, record), Time::fromMicros(wholeAt(c, time))};
        };
        EXPECT_EQ(canonical(mergeRecord(at(c, "base"), *textAt(c, "col"), side("theirs", "theirAt"),
                                        side("mine", "mineAt"))),
                  canonical(at(c, "result")))
            << jsonText(c);
    }
}

TEST(LinkedRecords, WhatCantBeReadIsRefused) {
    for (const Json& c : casesOf("problems")) {
        const Json& problem = at(c, "problem");
        EXPECT_EQ(recordProblem(*textAt(c, "col"), *textAt(c, "id"), at(c, "json")),
                  problem.is_null() ? "" : plainText(problem))
            << jsonText(c);
    }
}

TEST(LinkedRecords, LongObjectsAreTakenApartWithoutBeingRead) {
    const std::string text = R"( { "a\"b" : "}\\" , "n":-1.5e3,"o":{"x":[1,{"y":"]"}]}, "l":[] ,"t":true} )";
    const Json expected = readJson(text);
    Json found = Json::object();
    for (const auto& [key, value] : membersOf(text)) found[key] = readJson(value);
    EXPECT_EQ(jsonText(found), jsonText(expected));
    EXPECT_TRUE(membersOf("{}").empty());
    for (const char* broken :
         {"", "[]", "{", R"({"a")", R"({"a":1)", R"({"a":"x)", R"({"a":1}})", R"({"a":1,})", R"({"a\)"})
        EXPECT_THROW(membersOf(broken), UnreadableData) << broken;
}
