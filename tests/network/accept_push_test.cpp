#include "cases.h"
#include "json_shop.h"
#include "support/wait.h"

#include <gtest/gtest.h>

namespace {
struct NoFiles : NetworkFiles {
    Task<std::optional<std::string>> read(std::string) override { co_return std::nullopt; }
    Task<> replace(std::string, std::string) override { co_return; }
    Task<> append(std::string, std::string) override { co_return; }
    Task<> aside(std::function<void()> work) override {
        work();
        co_return;
    }
};
} // namespace

TEST(AcceptPush, AnswersEveryPushAlike) {
    for (const Json& c : casesOf("accept")) {
        NoFiles files;
        const auto journal = finished(Journal::open(files, false));
        JsonShop shop(at(c, "data"));
        GivenNumbers numbers;
        const auto result = acceptPush(shop, *journal, numbers, {readChanges(at(c, "push")), "member"});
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
        const auto again = acceptPush(shop, *journal, numbers, {readChanges(at(c, "push")), "member"});
        if (result.rejected.empty()) {
            EXPECT_TRUE(again.fresh.empty());
        }
        EXPECT_EQ(again.ack, result.ack);
    }
}
