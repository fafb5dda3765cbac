/*
 * Runs a main computer and two members in one process and times what passes between them. A
 * Computer is a store in a folder with what the link needs around it; a Member adds a client and
 * enters itself among the main's devices. The stages in main build on each other: a second start
 * on the saved shop, the first copy to a new member, single changes from one member to the other,
 * and last a change of all jobs.
 */
#include "network/folder_files.h"
#include "network/main_host.h"
#include "network/member_client.h"
#include "network/store_shop.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/longest_stop.h"
#include "util/files.h"

#include <QCoreApplication>
#include <QStandardPaths>
#include <QTemporaryDir>

// Three computers of a shop of many years, over real sockets: how long until a change is seen elsewhere.

namespace {

struct Computer {
    // With a document, it is written to the folder before the store opens there. Without one the
    // store starts in an empty folder.
    explicit Computer(const ShopDocument* first = nullptr) {
        if (first) writeFile(folder.path() + "/quelmo_data.json", QByteArray::fromStdString(first->text()));
        open(folder.path());
    }
    explicit Computer(const QString& place) { open(place); }
    void open(const QString& place) {
        store = QCoro::waitFor(AppStore::openIn(place));
        shop = std::make_unique<StoreShop>(*store);
        files = std::make_unique<FolderFiles>(place);
    }
    // Declared first and so destroyed last: the store is gone before its folder is removed.
    QTemporaryDir folder;
    std::unique_ptr<AppStore> store;
    std::unique_ptr<StoreShop> shop;
    std::unique_ptr<FolderFiles> files;
    LinkState state;
};

struct Member : Computer {
    // Joins without any pairing: the same id and key are written into the main's state and into
    // the member's own. The host must be started already, as its port and keys are copied here.
    Member(MainHost& main, LinkState& mainState, const std::string& id) {
        const QByteArray key = randomBytes(32);
        mainState.devices[id] = {.id = id, .name = id, .key = key, .joinedAt = Time::now()};
        state = {.role = LinkRole::member,
                 .shopId = mainState.shopId,
                 .deviceId = id,
                 .deviceKey = key,
                 .mainAddresses = {"127.0.0.1"},
                 .mainPort = main.port(),
                 .mainFingerprint = fingerprint(LinkKeys::fromJson(mainState.keys).publicKey).toStdString()};
        client = std::make_unique<MemberClient>(*shop, *files, state);
        store->company = &client->link();
        store->memberClient = client.get();
        client->start();
    }
    std::unique_ptr<MemberClient> client;
};

// Has no time limit: a condition that never comes true keeps the program here.
template <class Condition> void waitUntil(Condition condition) {
    while (!condition()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
}

} // namespace

int main(int argc, char** argv) {
    // Keeps Qt's standard paths away from the real ones of the user.
    QStandardPaths::setTestModeEnabled(true);
    QCoreApplication app(argc, argv);
    const ShopDocument big = makeBigShop();
    Computer main(&big);
    main.state.role = LinkRole::main;
    main.state.deviceId = "main";
    MainHost host(*main.shop, *main.files, main.state, {.mediaFolder = main.store->mediaDir()});
    main.store->company = &host.link();
    QCoro::waitFor(host.start(0));

    {
        // The next start finds a journal as long as the shop.
        QCoro::waitFor(main.store->flush());
        Computer again(main.folder.path());
        MainHost next(*again.shop, *again.files, main.state, {.mediaFolder = main.store->mediaDir()});
        figure("link_start_blocks_ms", longestStop([&] { QCoro::waitFor(next.start(0)); }), "ms");
        QCoro::waitFor(next.stop());
    }

    Member bench(host, main.state, "bench");
    waitUntil([&] { return bench.client->mainReachable(); });
    std::unique_ptr<Member> office;
    double longest = 0;
    figure("link_first_copy_s",
           milliseconds(1,
                        [&] {
                            // The member is made inside the timing, so opening its empty store
                            // counts too. It runs once, and the division by 1000 turns
                            // milliseconds into seconds.
                            office = std::make_unique<Member>(host, main.state, "office");
                            longest = longestStop(
                                [&] { waitUntil([&] { return office->client->mainReachable(); }); });
                            return 0;
                        }) /
               1000,
           "s");
    figure("link_first_copy_blocks_ms", longest, "ms");
    if (office->store->jobs.size() != big.data.jobs.size()) return 1;
    // Saves that are still due would otherwise fall into the next figures.
    for (AppStore* store : {main.store.get(), bench.store.get(), office->store.get()})
        QCoro::waitFor(store->flush());

    const QString job = big.data.jobs[big.data.jobs.size() / 2]->id;
    int day = 0;
    // Each edit needs a new date, or there would be no change to wait for. Twice ten runs reach 20
    // January; with many more the days of the month would run out.
    const auto edit = [&] { bench.store->setPickup(bench.store->job(job), Time::local(2030, 1, ++day)); };
    figure("link_detect_ms",
           milliseconds(10,
                        [&] {
                            edit();
                            return bench.shop->touched().size();
                        }),
           "ms");
    figure("link_change_ms",
           milliseconds(10,
                        [&] {
                            edit();
                            // The members know only the main's address, so the change goes from
                            // bench to the main and from there to office.
                            waitUntil([&] {
                                return office->store->job(job)->pickupAt == Time::local(2030, 1, day);
                            });
                            return 0;
                        }),
           "ms");

    // After a restore, nearly every record is another one. A member hears of it now, another when it is back.
    QCoro::waitFor(office->client->stop());
    const auto changeAll = [&] {
        const AppStore::Edit all(*main.store);
        const Time due = Time::local(2031, 1, ++day);
        // Each job is replaced by a changed copy instead of being altered, since the old record is
        // shared by pointer.
        for (auto& job : main.store->jobs) {
            const auto other = std::make_shared<Job>(*job);
            other->pickupAt = due;
            job = other;
        }
    };
    const auto lastJob = [](const Computer& computer) { return computer.store->jobs.back()->pickupAt; };
    const auto isAlike = [&](const Computer& member) { return lastJob(member) == lastJob(main); };
    // Stands outside the timing, so the main's own work on the edit is not in the figure of the
    // member.
    changeAll();
    figure("link_all_changed_blocks_ms", longestStop([&] { waitUntil([&] { return isAlike(bench); }); }),
           "ms");
    figure("link_return_blocks_ms", longestStop([&] {
               office->client->start();
               waitUntil([&] { return isAlike(*office); });
           }),
           "ms");
    // _Exit neither flushes the output nor runs destructors, so the figures must be flushed here.
    std::fflush(stdout);
    std::_Exit(0); // the folders go with the system's own tidying
}
