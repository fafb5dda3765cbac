#include "models/fields.h"
#include "network/shop_link.h"
#include "support/wait.h"
#include "util/files.h"

#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QTcpServer>
#include <QTemporaryDir>
#include <csignal>
#include <gtest/gtest.h>
#include <random>
#include <unistd.h>

// A main computer and two members as programs of their own, over real sockets, killed, put to sleep and
// started again.
//     QUELMO_KILLS=50 network_tests --gtest_filter=ThreePrograms.*

namespace {

constexpr auto folderVariable = "QUELMO_NETWORK_FOLDER", portVariable = "QUELMO_NETWORK_PORT";
constexpr int firstStock = 1'000'000;

// Everything in the shop, in an order that doesn't depend on the computer.
QByteArray everythingIn(const AppStore& store) {
    std::vector<std::string> lines{writeRecord(store.settings)};
    ShopData::eachList(store, [&](const char* name, const auto& list) {
        for (const auto& record : list) lines.push_back(name + writeRecord(*record));
    });
    std::ranges::sort(lines);
    std::string all;
    for (const auto& line : lines) all += line + '\n';
    return QByteArray::fromStdString(all);
}

// Somebody sells, checks in and writes notes.
void work(AppStore& store, std::mt19937& random) {
    const AppStore::Edit whole(store);
    if (store.items.empty()) return;
    switch (random() % 4) {
    case 0: store.createJob({}, {}, "Broken"); break;
    case 1:
        if (!store.jobs.empty()) store.addNote(store.jobs[random() % store.jobs.size()], "Looked at", true);
        break;
    default: store.adjustStock(store.items[0]->id, -1); store.add(TodayNote{.text = "sold"});
    }
}

struct Program {
    Program(QString name, const LinkState& state, quint16 port, const ShopData* shop = nullptr)
        : port(port) {
        QDir(all.path()).mkdir(name);
        folder = all.filePath(name);
        writeFile(folder + "/shop_link.json", QByteArray::fromStdString(state.text()));
        if (shop)
            writeFile(folder + "/quelmo_data.json",
                      QByteArray::fromStdString(ShopDocument{.data = *shop}.text()));
        start();
    }
    ~Program() { kill(); }
    void start() {
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert(folderVariable, folder);
        environment.insert(portVariable, QString::number(port));
        process = std::make_unique<QProcess>();
        process->setProcessEnvironment(environment);
        process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
        process->start(
            QCoreApplication::applicationFilePath(),
            {"--gtest_also_run_disabled_tests", "--gtest_filter=ThreePrograms.DISABLED_WorksUntilKilled"});
    }
    // A computer that sleeps keeps its connections, and answers nobody.
    void sleep(bool asleep) const { ::kill(pid_t(process->processId()), asleep ? SIGSTOP : SIGCONT); }
    void kill() {
        process->kill();
        process->waitForFinished();
    }
    // What stands in the shop when nothing waits any more.
    QByteArray shown() const {
        return QFile::exists(folder + "/shown") ? readFile(folder + "/shown") : QByteArray();
    }
    void rest() { writeFile(folder + "/rest", {}); }
    bool hasEnded() const { return process->state() == QProcess::NotRunning; }

    QTemporaryDir all;
    QString folder;
    quint16 port;
    std::unique_ptr<QProcess> process;
};

} // namespace

// Started by the test below.
TEST(ThreePrograms, DISABLED_WorksUntilKilled) {
    const QString folder = qEnvironmentVariable(folderVariable);
    QFile::remove(folder + "/quelmo.lock"); // of the one that was killed
    const auto store = finished(AppStore::openIn(folder));
    ShopLink link(*store, quint16(qEnvironmentVariableIntValue(portVariable)));
    finished(link.start());
    std::mt19937 random(std::random_device{}());
    QElapsedTimer unchanged;
    unchanged.start();
    const auto listening = store->listen([&] { unchanged.start(); });
    const pid_t test = getppid();
    for (bool shown = false; getppid() == test;) { // a test that is killed leaves nobody behind
        QTest::qWait(int(random() % 5));
        if (!QFile::exists(folder + "/rest")) {
            work(*store, random);
            continue;
        }
        const LinkView view = link.view();
        // Writing down the whole shop after each of many changes would hold up those that are still to come.
        const bool calm =
            unchanged.hasExpired(300) &&
            (view.role == LinkRole::main ? view.devices == 2
                                         : view.connection == LinkStatus::connected && !view.waiting);
        if (calm != std::exchange(shown, calm))
            replaceFile(folder + "/shown", folder + "/shown.tmp", calm ? everythingIn(*store) : QByteArray());
    }
}

TEST(ThreePrograms, EndWithOneShopHoweverOftenTheyAreKilled) {
    QTcpServer free;
    free.listen(QHostAddress::LocalHost);
    const quint16 port = free.serverPort();
    free.close();

    const LinkKeys keys = LinkKeys::generate();
    // Members ask the whole network for their shop, where this test may run more than once.
    const std::string shopId = randomBytes(8).toHex().toStdString();
    LinkState main{.role = LinkRole::main, .shopId = shopId, .deviceId = "main", .keys = keys.toJson()};
    std::vector<LinkState> members;
    for (const std::string id : {"bench", "office"}) {
        const QByteArray key = randomBytes(32);
        main.devices[id] = {.id = id, .name = id, .key = key, .joinedAt = Time::now()};
        members.push_back({.role = LinkRole::member,
                           .shopId = shopId,
                           .deviceId = id,
                           .deviceKey = key,
                           .mainAddresses = {"127.0.0.1"},
                           .mainPort = port,
                           .mainFingerprint = fingerprint(keys.publicKey).toStdString()});
    }
    ShopData shop;
    shop.items.push_back(std::make_shared<PriceItem>(PriceItem{.name = "Battery", .stock = firstStock}));
    Program programs[]{
        {"main", main, port, &shop}, {"bench", members[0], port}, {"office", members[1], port}};

    std::mt19937 random(std::random_device{}());
    const int kills = qEnvironmentVariableIntValue("QUELMO_KILLS") ?: 8;
    for (int i = 0; i < kills; ++i) {
        QTest::qWait(300 + int(random() % 1000));
        Program& program = programs[random() % 3];
        if (i % 4 == 3) {
            program.sleep(true);
            QTest::qWait(1500);
            program.sleep(false);
            continue;
        }
        program.kill();
        program.start();
    }
    QTest::qWait(500);
    for (auto& program : programs) program.rest();
    QByteArray shown;
    const auto areAlike = [&] {
        shown = programs[0].shown();
        return !shown.isEmpty() && shown == programs[1].shown() && shown == programs[2].shown();
    };
    const auto oneHasEnded = [&] { return std::ranges::any_of(programs, &Program::hasEnded); };
    comesTrue([&] { return areAlike() || oneHasEnded(); }, 90000);
    for (auto& program : programs)
        ASSERT_FALSE(program.hasEnded()) << program.process->exitCode() << '\n'
                                         << program.process->readAllStandardOutput().toStdString();
    ASSERT_TRUE(areAlike()) << programs[0].folder.toStdString() << '\n'
                            << programs[0].shown().size() << ' ' << programs[1].shown().size() << ' '
                            << programs[2].shown().size();

    for (auto& program : programs) program.kill();
    // The data file was perhaps not yet written: the next start makes up for it.
    const auto store = finished(AppStore::openIn(programs[0].folder));
    finished(store->takeOver());
    ShopLink link(*store, port);
    finished(link.start());
    EXPECT_TRUE(everythingIn(*store) == shown);
    QSet<QString> numbers;
    for (const auto& job : store->jobs) {
        EXPECT_FALSE(AppStore::isTempNumber(job->number));
        EXPECT_FALSE(numbers.contains(job->number)) << job->number.toStdString();
        numbers.insert(job->number);
    }
    EXPECT_GT(numbers.size(), 0);
    EXPECT_EQ(store->items.at(0)->stock, firstStock - int(store->todayNotes.size()));
    finished(link.close());
    std::printf("%d kills, %d jobs, %d sold\n", kills, int(numbers.size()), int(store->todayNotes.size()));
}
