#include "json_shop.h"
#include "network/main_session.h"
#include "support/wait.h"

#include <gtest/gtest.h>
#include <random>

// Messages from anybody, broken in every way, against the main computer's side of a session.
//     QUELMO_SEED=17 QUELMO_MESSAGES=1000000 network_tests --gtest_filter=Strangers.*

namespace {

struct Listener : Wire {
    void send(std::string) override {}
    void close() override { closed = true; }
    bool closed = false;
};

std::string broken(std::string text, std::mt19937& random) {
    for (int n = int(random() % 4); n > 0 && !text.empty(); --n) {
        const size_t place = random() % text.size();
        switch (random() % 4) {
        case 0: text[place] = char(random()); break;
        case 1: text.erase(place, random() % 20); break;
        case 2: text.insert(place, text.substr(random() % text.size(), random() % 40)); break;
        default: text.insert(place, 1, "{}[]\",:\\0e-"[random() % 11]);
        }
    }
    return text;
}

} // namespace

TEST(Strangers, NoMessageBreaksTheMainComputer) {
    const int messages = qEnvironmentVariableIntValue("QUELMO_MESSAGES") ?: 20'000;
    NoFiles files;
    const QByteArray key = randomBytes(32);
    LinkState state{.role = LinkRole::main, .deviceId = "main", .keys = LinkKeys::generate().toJson()};
    state.devices["d"] = {.id = "d", .name = "D", .key = key};
    LinkStateFile stateFile(files, state);
    JsonShop shop(readJson(R"({"items":[{"id":"i","stock":10}],"settings":{"nextJobNumber":1}})"));
    shop.saver = []() -> Task<bool> { co_return true; };
    MainLink main(shop, files, state, stateFile);
    finished(main.start());

    std::mt19937 random(unsigned(qEnvironmentVariableIntValue("QUELMO_SEED") ?: 7));
    const std::string hello = R"({"type":"hello","proto":2,"lastSeq":0,"nonce":"n","dir":"d","ctr":1,"t":)" +
                              std::to_string(Time::now().micros() / 1000) + '}';
    const std::string push =
        R"({"type":"push","changes":[{"col":"items","id":"i","json":{"id":"i","stock":9,"notes":[{"id":1}]},"base":1,"at":"2025-03-07T09:05:00Z","from":{"id":"i","stock":10}}],"dir":"d","ctr":2})";
    for (int sent = 0; sent < messages;) {
        const auto wire = std::make_shared<Listener>();
        const auto session = main.connect(wire);
        // Some come from a member whose program has gone mad, with the right key.
        const bool hasKey = random() % 2;
        session->received(hasKey ? R"({"deviceId":"d"})" : broken(R"({"deviceId":"d"})", random));
        for (int i = 0; i < 4 && !wire->closed; ++i, ++sent) {
            const std::string frame = broken(i ? push : hello, random);
            session->received(hasKey ? seal(key, frame) : broken(seal(key, i ? push : hello), random));
            QCoreApplication::sendPostedEvents();
        }
        session->ended();
        QCoreApplication::sendPostedEvents();
    }
    EXPECT_EQ(main.connected(), 0u);
    EXPECT_EQ(jsonText(shop[{"items", "i"}]),
              R"({"id":"i","stock":10})"); // without the session's name nothing counts
}
