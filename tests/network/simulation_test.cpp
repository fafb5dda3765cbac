#include "json_shop.h"
#include "network/main_session.h"
#include "network/member_link.h"
#include "util/errors.h"

#include <QCoreApplication>
#include <deque>
#include <gtest/gtest.h>
#include <random>

// A main computer and its members on a network, disks and clocks that exist in memory only. One seed decides
// all that happens: who edits what, which message or write comes through next, and what breaks between any
// two of them. The rules are the program's own.
//     QUELMO_SEED=17 QUELMO_STEPS=100000 network_tests --gtest_filter=Simulation.*

namespace {

// What a computer has asked its disk for. It happens when the simulation says so.
struct DiskWork {
    std::string name, text;
    bool append;
    Answer<bool> done;
};

class Disk : public NetworkFiles {
public:
    Task<std::optional<std::string>> read(std::string name) override {
        if (!files.contains(name)) co_return std::nullopt;
        std::string copy = files[name]; // a task moves from whatever it returns
        co_return copy;
    }
    Task<> replace(std::string name, std::string text) override { return write(name, text, false); }
    Task<> append(std::string name, std::string text) override { return write(name, text, true); }

    Task<> aside(std::function<void()> work) override {
        work();
        if (off) throw Gone();
        if (!isBusy) co_return;
        const Answer<bool> done; // people go on meanwhile
        waiting.push_back({"aside", "", true, done});
        co_await done;
    }

    void finish(size_t place) {
        const DiskWork work = std::move(waiting[place]);
        waiting.erase(waiting.begin() + long(place));
        if (!full) happen(work, work.text.size());
        work.done.give(!full);
    }
    // The power fails: of what was under way some is done, and of what grows perhaps a part.
    void stop(std::mt19937& random) {
        off = true;
        // What waited for the disk never goes on, not even to clean up.
        static auto& stopped = *new std::vector<Answer<bool>>;
        for (const auto& work : std::exchange(waiting, {})) {
            stopped.push_back(work.done);
            if (random() % 2)
                happen(work, work.append ? random() % (work.text.size() + 1) : work.text.size());
        }
    }

    std::map<std::string, std::string> files;
    std::vector<DiskWork> waiting;
    bool full = false, off = false, isBusy = true;

private:
    Task<> write(std::string name, std::string text, bool append) {
        if (off) throw Gone();
        const Answer<bool> done;
        waiting.push_back({name, text, append, done});
        if (!co_await done) throw FileError("The disk is full");
    }
    void happen(const DiskWork& work, size_t length) {
        std::string& file = files[work.name];
        if (!work.append) file.clear();
        file.append(work.text, 0, length);
    }
};

// A connection between two computers. Messages wait until the simulation lets them arrive.
struct Connection {
    std::deque<std::string> toMain, toMember;
    bool closedByMain = false, closedByMember = false;
};

struct End : Wire {
    End(std::shared_ptr<Connection> connection, bool isMain)
        : connection(std::move(connection))
        , isMain(isMain) {}
    void send(std::string message) override {
        (isMain ? connection->toMember : connection->toMain).push_back(std::move(message));
    }
    void close() override { (isMain ? connection->closedByMain : connection->closedByMember) = true; }
    std::shared_ptr<Connection> connection;
    bool isMain;
};

// One computer: what stays when it is killed, and what doesn't.
class Computer {
public:
    Computer(LinkState first, const Json& shop) {
        disk.files["shop_link.json"] = first.text();
        disk.files["data"] = jsonText({{"data", shop}, {"mark", ""}});
    }

    void start() {
        disk.off = false;
        const Json file = readJson(disk.files["data"]);
        shop = std::make_unique<JsonShop>(at(file, "data"));
        shop->mark = *textAt(file, "mark");
        shop->saver = [this] { return save(); };
        state = std::make_unique<LinkState>(LinkState::read(readJson(disk.files["shop_link.json"])));
        stateFile = std::make_unique<LinkStateFile>(disk, *state);
        ready = saving = false;
        if (state->role == LinkRole::main) {
            main = std::make_unique<MainLink>(*shop, disk, *state, *stateFile);
            startMain();
        } else {
            member = std::make_unique<MemberLink>(*shop, disk, *state, *stateFile);
            member->start();
            ready = true;
        }
    }
    void kill(std::mt19937& random) {
        disk.stop(random);
        QCoreApplication::sendPostedEvents(); // what the disk had answered before
        session.reset();
        connection.reset();
        main.reset();
        member.reset();
        shop.reset();
        ready = false;
    }
    bool runs() const { return shop != nullptr; }

    Task<> startMain() {
        co_await main->start();
        ready = true;
    }
    Task<> noticeChanges() {
        if (main)
            co_await main->shopChanged();
        else
            co_await member->shopChanged();
    }
    Task<bool> save() {
        if (std::exchange(saving, true)) co_return false;
        DataFileCompany& company = main ? static_cast<DataFileCompany&>(*main) : *member;
        bool written = false;
        try {
            const std::string mark = company.textTaken();
            const std::string text = R"({"mark":)" + jsonText(mark) + R"(,"data":)" + shop->dataText() + '}';
            co_await company.beforeWriting();
            co_await disk.replace("data", text);
            written = true;
            co_await company.afterWriting();
        } catch (const FileError&) {
        }
        saving = false;
        co_return written;
    }
    std::string newNumber(NumberKind kind) {
        return main ? shop->takeNumber(kind, Time::now()) : member->nextTempNumber();
    }

    Disk disk;
    std::unique_ptr<LinkState> state;
    std::unique_ptr<LinkStateFile> stateFile;
    std::unique_ptr<JsonShop> shop;
    std::unique_ptr<MainLink> main;
    std::unique_ptr<MemberLink> member;
    bool ready = false, saving = false;
    // A member's.
    std::shared_ptr<Connection> connection;
    std::shared_ptr<MainSession> session;
};

struct Weather {
    bool killsMain = true, killsMembers = true, fullDisks = true;
};

class Simulation {
public:
    Simulation(unsigned seed, size_t members, Weather weather)
        : random(seed)
        , weather(weather)
        , clock([this] { return now; }) {
        const Json shop = firstShop();
        const LinkKeys keys = LinkKeys::generate();
        LinkState main{.role = LinkRole::main,
                       .shopId = "shop",
                       .mainName = "Main",
                       .deviceId = "main",
                       .keys = keys.toJson()};
        std::vector<LinkState> others;
        for (size_t i = 1; i <= members; ++i) {
            const std::string id = "member" + std::to_string(i);
            const QByteArray key = randomBytes(32);
            main.devices[id] = {.id = id, .name = id, .key = key, .joinedAt = now};
            others.push_back({.role = LinkRole::member,
                              .shopId = "shop",
                              .deviceId = id,
                              .deviceKey = key,
                              .mainFingerprint = fingerprint(keys.publicKey).toStdString()});
        }
        computers.push_back(std::make_unique<Computer>(main, shop));
        for (const auto& state : others)
            computers.push_back(std::make_unique<Computer>(state, Json::object()));
    }
    ~Simulation() {
        for (auto& computer : computers)
            if (computer->runs()) computer->kill(random);
    }

    void run(int steps) {
        for (int i = 0; i < steps; ++i) step();
    }

    // Nothing breaks any more, and everything that waits is done.
    void settle() {
        weather = {false, false, false};
        for (auto& computer : computers) computer->disk.full = computer->disk.isBusy = false;
        for (int quiet = 0, rounds = 0; quiet < 3; ++rounds) {
            ASSERT_LT(rounds, 20000) << "the shop never comes to rest";
            for (auto& computer : computers) {
                if (!computer->runs()) computer->start();
                turn();
                if (computer->ready) computer->noticeChanges();
                turn();
            }
            for (size_t i = 1; i < computers.size(); ++i) connect(*computers[i]);
            bool moved = false;
            for (int n = 0; n < 200 && somethingHappens(); ++n) moved = true;
            bool waiting = false;
            for (size_t i = 1; i < computers.size(); ++i)
                waiting |= !computers[i]->state->outbox.empty() ||
                           computers[i]->member->status() != LinkStatus::connected;
            quiet = moved || waiting ? 0 : quiet + 1;
        }
    }

    void check() {
        const JsonShop& shop = *computers[0]->shop;
        const std::string expected = canonical(sorted(shop));
        for (size_t i = 1; i < computers.size(); ++i)
            EXPECT_EQ(canonical(sorted(*computers[i]->shop)) == expected, true)
                << difference(shop, *computers[i]->shop);

        std::map<std::string, qint64> sold;
        std::map<std::string, qint64> spent;
        std::set<std::string> numbers;
        const auto isNew = [&](const Json& number) {
            const std::string text = plainText(number);
            EXPECT_FALSE(text.starts_with("T-")) << text;
            EXPECT_TRUE(numbers.insert(text).second) << text << " stands on two documents";
        };
        for (const auto& key : shop.keys("sales")) {
            const Json& sale = shop[key];
            isNew(at(sale, "number"));
            sold[*textAt(sale, "item")] += wholeAt(sale, "qty");
            spent[*textAt(sale, "customerId")] += wholeAt(sale, "credit");
        }
        for (const auto& key : shop.keys("purchases"))
            sold[*textAt(shop[key]["lines"][0], "itemId")] -= wholeAt(shop[key]["lines"][0], "qty");
        for (const auto& key : shop.keys("items"))
            EXPECT_EQ(wholeAt(shop[key], "stock"), 1000 - sold[key.id]) << key.id;
        for (const auto& key : shop.keys("customers"))
            EXPECT_EQ(wholeAt(shop[key], "credit"), 1000 - spent[key.id]) << key.id;
        for (const auto& key : shop.keys("invoices")) isNew(at(shop[key], "number"));
        for (const auto& key : shop.keys("jobs")) {
            const Json& job = shop[key];
            isNew(at(job, "number"));
            std::set<std::string> lines;
            for (const Json& line : at(job, "lineItems"))
                EXPECT_TRUE(lines.insert(*textAt(line, "description")).second)
                    << key.id << " has " << *textAt(line, "description") << " twice";
            std::set<std::string> notes;
            for (const Json& note : at(job, "notes")) EXPECT_TRUE(notes.insert(*textAt(note, "id")).second);
            // Nothing was ever killed: nothing may be missing.
            if (losses) continue;
            for (const auto& line : addedLines[key.id])
                EXPECT_TRUE(lines.contains(line)) << line << " is lost";
            for (const auto& note : addedNotes[key.id])
                EXPECT_TRUE(notes.contains(note)) << note << " is lost";
        }
        if (!losses) EXPECT_EQ(shop.keys("sales").size(), size_t(sales));
    }

    int edits = 0, kills = 0, cuts = 0, fullDisks = 0;

private:
    static Json firstShop() {
        Json shop{{"settings",
                   {{"nextJobNumber", 1},
                    {"nextInvoiceNumber", 1},
                    {"nextReceiptNumber", 1},
                    {"nextOrderNumber", 1},
                    {"vat", 20}}}};
        for (int i = 0; i < 4; ++i) {
            shop["items"].push_back({{"id", "i" + std::to_string(i)}, {"name", "Part"}, {"stock", 1000}});
            shop["customers"].push_back({{"id", "c" + std::to_string(i)}, {"name", "Bo"}, {"credit", 1000}});
        }
        for (int i = 0; i < 100; ++i)
            shop["orders"].push_back({{"id", "o" + std::to_string(i)},
                                      {"number", "PO-" + std::to_string(i)},
                                      {"createdAt", "2025-03-07T09:00:00.000"},
                                      {"received", 0}});
        return shop;
    }

    size_t below(size_t limit) { return random() % limit; }
    bool chance(int percent) { return below(100) < size_t(percent); }
    static void turn() { QCoreApplication::sendPostedEvents(); }

    void step() {
        now = now + std::chrono::microseconds(1 + below(200'000));
        Computer& computer = *computers[below(computers.size())];
        const size_t what = below(1000);
        if (!computer.runs()) {
            if (what < 100) computer.start();
        } else if (what < 250 && computer.ready)
            edit(computer);
        else if (what < 330 && computer.ready)
            computer.noticeChanges();
        else if (what < 360 && computer.ready && !computer.saving)
            computer.save();
        else if (what < 400)
            connect(computer);
        else if (what < 405)
            cut(computer), ++cuts;
        else if (what < 408 && (computer.main ? weather.killsMain : weather.killsMembers))
            kill(computer);
        else if (what < 412 && weather.fullDisks)
            computer.disk.full = !computer.disk.full, ++fullDisks;
        else
            somethingHappens();
        turn();
    }

    // One message arrives, or one write is done.
    bool somethingHappens() {
        std::vector<std::function<void()>> possible;
        for (auto& each : computers) {
            Computer* computer = each.get();
            if (!computer->runs()) continue;
            for (size_t i = 0; i < computer->disk.waiting.size(); ++i) {
                // Two writes of one file keep their order.
                const auto& waiting = computer->disk.waiting;
                if (std::none_of(waiting.begin(), waiting.begin() + long(i),
                                 [&](const auto& earlier) { return earlier.name == waiting[i].name; }))
                    possible.push_back([=] { computer->disk.finish(i); });
            }
            if (!computer->connection) continue;
            Connection& line = *computer->connection;
            if (!line.toMain.empty() && !line.closedByMain)
                possible.push_back([=, this] { arriveAtMain(*computer); });
            if (!line.toMember.empty() && !line.closedByMember)
                possible.push_back([=, this] { arriveAtMember(*computer); });
            if ((line.closedByMain && line.toMember.empty()) || line.closedByMember)
                possible.push_back([=, this] { cut(*computer); });
        }
        if (possible.empty()) return false;
        possible[below(possible.size())]();
        turn();
        return true;
    }
    void arriveAtMain(Computer& member) {
        const std::string message = member.connection->toMain.front();
        member.connection->toMain.pop_front();
        member.session->received(message);
    }
    void arriveAtMember(Computer& member) {
        const std::string message = member.connection->toMember.front();
        member.connection->toMember.pop_front();
        member.member->received(message);
    }

    void connect(Computer& member) {
        Computer& main = *computers[0];
        if (!member.member || member.connection || !main.ready || !main.runs()) return;
        member.connection = std::make_shared<Connection>();
        member.session = main.main->connect(std::make_shared<End>(member.connection, true));
        member.member->connect(std::make_shared<End>(member.connection, false));
    }
    void cut(Computer& member) {
        if (!member.connection) return;
        member.connection.reset();
        member.member->ended();
        member.session->ended();
        member.session.reset();
    }
    void kill(Computer& computer) {
        ++kills, losses = true;
        if (computer.main)
            for (size_t i = 1; i < computers.size(); ++i) cut(*computers[i]);
        else
            cut(computer);
        computer.kill(random);
    }

    // --- What people do ---

    void edit(Computer& at) {
        ++edits;
        JsonShop& shop = *at.shop;
        const auto any = [&](const char* col) {
            const auto keys = shop.keys(col);
            return keys.empty() ? RecordKey{col, ""} : keys[below(keys.size())];
        };
        const std::string id = "n" + std::to_string(edits);
        const RecordKey item = any("items"), customer = any("customers"), job = any("jobs");
        const std::string date = now.iso().toStdString();
        if (chance(2)) // as an import or a restore does
            for (const auto& order : shop.keys("orders"))
                change(shop, order, [&](Json& record) { record["note"] = id; });
        switch (below(11)) {
        case 0:
        case 1: return sell(at, id, item, customer, date);
        case 2: {
            const Json fresh{{"id", id},
                             {"number", at.newNumber(NumberKind::job)},
                             {"createdAt", date},
                             {"lineItems", Json::array()},
                             {"notes", Json::array()}};
            return shop.set({"jobs", id}, fresh);
        }
        case 3:
        case 4:
            return change(shop, job, [&](Json& record) {
                record["lineItems"].push_back({{"description", id}, {"qty", 1.0}});
                addedLines[job.id].insert(id);
            });
        case 5:
            return change(shop, job, [&](Json& record) {
                Json& lines = record["lineItems"];
                if (lines.empty()) return;
                const size_t place = below(lines.size());
                if (chance(30)) {
                    addedLines[job.id].erase(*textAt(lines[place], "description"));
                    lines.erase(place);
                } else
                    lines[place]["qty"] = double(below(9));
            });
        case 6:
            return change(shop, job, [&](Json& record) {
                record["notes"].push_back({{"id", id}, {"text", "See " + plainText(::at(record, "number"))}});
                addedNotes[job.id].insert(id);
            });
        case 7: return change(shop, job, [&](Json& record) { record["problem"] = id; });
        case 8:
            if (chance(50))
                return change(shop, settingsKey, [&](Json& record) { record["vat"] = below(30); });
            if (const RecordKey note = any("todayNotes"); chance(50) && !note.id.empty())
                return shop.set(note, {});
            return shop.set({"todayNotes", id}, {{"id", id}, {"text", id}});
        case 9: return chance(70) ? receiveGoods(at, id) : deletePurchase(at, any("purchases"));
        default: return invoice(at, id, job, date);
        }
    }
    template <class Do> void change(JsonShop& shop, const RecordKey& key, Do what) {
        Json record = shop[key];
        if (record.is_null()) return;
        what(record);
        shop.set(key, record);
    }
    void sell(Computer& at, const std::string& id, const RecordKey& item, const RecordKey& customer,
              const std::string& date) {
        if (item.id.empty() || customer.id.empty()) return;
        const int qty = 1 + int(below(3));
        ++sales;
        change(*at.shop, item, [&](Json& record) { record["stock"] = wholeAt(record, "stock") - qty; });
        change(*at.shop, customer,
               [&](Json& record) { record["credit"] = wholeAt(record, "credit") - 2 * qty; });
        at.shop->set({"sales", id}, {{"id", id},
                                     {"number", at.newNumber(NumberKind::receipt)},
                                     {"at", date},
                                     {"item", item.id},
                                     {"customerId", customer.id},
                                     {"qty", qty},
                                     {"credit", 2 * qty}});
    }
    // Of the next order that is still open here: others may receive the same one.
    void receiveGoods(Computer& at, const std::string& by) {
        JsonShop& shop = *at.shop;
        for (const auto& key : shop.keys("orders")) {
            if (wholeAt(shop[key], "received")) continue;
            const RecordKey item{"items", "i" + std::to_string(std::stoi(key.id.substr(1)) % 4)};
            if (shop[item].is_null()) return;
            change(shop, key, [](Json& record) { record["received"] = 10; });
            change(shop, item, [](Json& record) { record["stock"] = wholeAt(record, "stock") + 10; });
            const Json line{{"description", "Part"}, {"qty", 10.0}, {"itemId", item.id}};
            const std::string id = shop[{"purchases", "p" + key.id}].is_null() ? "p" + key.id : by;
            return shop.set({"purchases", id}, {{"id", id}, {"by", by}, {"lines", {line}}});
        }
    }
    void deletePurchase(Computer& at, const RecordKey& key) {
        if (key.id.empty()) return;
        const RecordKey item{"items", *textAt((*at.shop)[key]["lines"][0], "itemId")};
        change(*at.shop, item, [](Json& record) { record["stock"] = wholeAt(record, "stock") - 10; });
        at.shop->set(key, {});
    }
    // A combined invoice, whose number its job carries too.
    void invoice(Computer& at, const std::string& id, const RecordKey& job, const std::string& date) {
        if (job.id.empty() || at.shop->operator[](job).contains("invoiceNumber")) return;
        const std::string number = at.newNumber(NumberKind::invoice);
        at.shop->set({"invoices", id},
                     {{"id", id}, {"number", number}, {"date", date}, {"jobIds", {job.id}}});
        change(*at.shop, job, [&](Json& record) { record["invoiceNumber"] = number; });
    }

    // The order of a list's records isn't the same everywhere.
    static Json sorted(const JsonShop& shop) { return shop.dataFile(); }
    static std::string difference(const JsonShop& a, const JsonShop& b) {
        std::string text;
        const auto compare = [&](const RecordKey& key) {
            if (!same(a[key], b[key]))
                text +=
                    key.text() + "\n  main   " + jsonText(a[key]) + "\n  member " + jsonText(b[key]) + '\n';
        };
        for (const char* col : linkedCollections) {
            for (const auto& key : a.keys(col)) compare(key);
            for (const auto& key : b.keys(col))
                if (a[key].is_null()) compare(key);
        }
        compare(settingsKey);
        return text.substr(0, 3000);
    }

    std::mt19937 random;
    Weather weather;
    Time now = Time::local(2025, 3, 7, 9);
    ClockOverride clock;
    std::vector<std::unique_ptr<Computer>> computers;
    std::map<std::string, std::set<std::string>> addedLines, addedNotes;
    int sales = 0;
    bool losses = false;
};

void simulate(unsigned seed, size_t members, Weather weather, int steps) {
    SCOPED_TRACE("QUELMO_SEED=" + std::to_string(seed));
    Simulation simulation(seed, members, weather);
    simulation.run(steps);
    simulation.settle();
    if (!testing::Test::HasFailure()) simulation.check();
    std::printf("seed %u: %d edits, %d kills, %d cuts, %d full disks\n", seed, simulation.edits,
                simulation.kills, simulation.cuts, simulation.fullDisks);
}

unsigned seedFor(unsigned run) {
    const int chosen = qEnvironmentVariableIntValue("QUELMO_SEED");
    return chosen ? unsigned(chosen) : std::random_device()() % 1'000'000'000 + run;
}
int steps() { return qEnvironmentVariableIntValue("QUELMO_STEPS") ?: 8000; }

} // namespace

TEST(Simulation, ACalmNetworkLosesNothing) { simulate(seedFor(0), 2, {false, false, false}, steps()); }

TEST(Simulation, WhateverBreaksAllComputersEndAlike) {
    const QByteArray only = qgetenv("QUELMO_WEATHER"); // such as "main disks"
    const auto has = [&](const char* what) { return only.isEmpty() || only.contains(what); };
    const int members = qEnvironmentVariableIntValue("QUELMO_MEMBERS") ?: 2;
    simulate(seedFor(1), size_t(members), {has("main"), has("members"), has("disks")}, steps());
}
