#include "network/folder_files.h"
#include "network/main_host.h"
#include "network/member_client.h"
#include "network/store_shop.h"
#include "support/wait.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

// The real store of two computers, with their data files.

namespace {

// One computer of the shop, which can be killed and started again.
template <class Client> struct Computer {
    QTemporaryDir folder;
    std::unique_ptr<AppStore> store = finished(AppStore::openIn(folder.path()));
    std::unique_ptr<StoreShop> shop;
    std::unique_ptr<FolderFiles> files;
    LinkState state;
    std::unique_ptr<Client> network;

    void prepare() {
        shop = std::make_unique<StoreShop>(*store);
        files = std::make_unique<FolderFiles>(store->folder());
    }
    ~Computer() {
        finished(network->stop());
        store->company = nullptr;
    }
};

struct Main : Computer<MainHost> {
    Main() {
        state.role = LinkRole::main;
        state.deviceId = "main";
        start();
    }
    void start() {
        prepare();
        network = std::make_unique<MainHost>(*shop, *files, state,
                                             MainHost::Extras{.mediaFolder = store->mediaDir()});
        finished(network->start(0));
        store->company = &network->link();
    }
};

struct Member : Computer<MemberClient> {
    explicit Member(Main& main) {
        const QByteArray key = randomBytes(32);
        main.state.devices["bench"] = {.id = "bench", .name = "Bench", .key = key, .joinedAt = Time::now()};
        state = {.role = LinkRole::member,
                 .shopId = main.state.shopId,
                 .deviceId = "bench",
                 .deviceKey = key,
                 .mainAddresses = {"127.0.0.1"},
                 .mainPort = main.network->port(),
                 .mainFingerprint = fingerprint(LinkKeys::fromJson(main.state.keys).publicKey).toStdString()};
        prepare();
        network = std::make_unique<MemberClient>(*shop, *files, state);
        network->start();
        store->company = &network->link();
        store->memberClient = network.get();
        EXPECT_TRUE(comesTrue([&] { return network->link().status() == LinkStatus::connected; }));
    }
};

std::string withoutFile(const AppStore& store) {
    return ShopDocument{.savedAt = Time(), .data = store}.text();
}

// The order of a list's records isn't the same everywhere.
std::map<std::string, std::string> recordsOf(AppStore& store) {
    std::map<std::string, std::string> records;
    for (const auto& [key, version] : StoreShop(store).all()) records[key.text()] = version.text();
    return records;
}

} // namespace

TEST(StoreShop, TwoProgramsKeepOneShop) {
    Main main;
    const auto customer = main.store->upsertCustomer({.name = "Bo"});
    const auto item = main.store->upsertItem({.name = "Battery", .price = 50, .stock = 10});
    Member bench(main);
    EXPECT_TRUE(comesTrue([&] { return bench.store->item(item->id) != nullptr; }));
    EXPECT_EQ(withoutFile(*bench.store), withoutFile(*main.store));

    bench.store->adjustStock(item->id, -2);
    main.store->adjustStock(item->id, -3);
    const QString jobId = bench.store->createJob(customer->id, {}, "Broken")->id;
    EXPECT_TRUE(comesTrue([&] { return main.store->job(jobId) && main.store->item(item->id)->stock == 5; }));
    EXPECT_TRUE(comesTrue([&] {
        return bench.store->item(item->id)->stock == 5 && !bench.state.outbox.size() &&
               withoutFile(*bench.store) == withoutFile(*main.store);
    }));
}

TEST(StoreShop, GoodsBookedOnTwoComputersCameOnce) {
    Main main;
    const QString item = main.store->upsertItem({.name = "Battery", .stock = 1})->id;
    PurchaseOrder order = main.store->newOrder("Vondel");
    order.lines = {{.itemId = item, .description = "Battery", .qty = 10, .unitCost = 4}};
    main.store->saveOrder(order);
    Member bench(main);
    EXPECT_TRUE(comesTrue([&] { return bench.store->find<PurchaseOrder>(order.id) != nullptr; }));

    const auto receive = [&](AppStore& store, int count) {
        return store.receiveOrder(store.find<PurchaseOrder>(order.id), {{0, count}}, "")->id;
    };
    const auto bothHave = [&](int stock, size_t purchases) {
        return comesTrue([&] {
            return main.store->item(item)->stock == stock && main.store->purchases.size() == purchases &&
                   bench.state.outbox.empty() && recordsOf(*bench.store) == recordsOf(*main.store);
        });
    };
    // Neither hears of the other before both are done.
    const QString first = receive(*main.store, 6);
    EXPECT_EQ(receive(*bench.store, 6), first);
    EXPECT_TRUE(bothHave(7, 1));
    EXPECT_EQ(main.store->find<PurchaseOrder>(order.id)->outstanding(), 4);

    bench.store->deletePurchase(bench.store->find<Purchase>(first));
    EXPECT_TRUE(bothHave(1, 0));
    EXPECT_NE(receive(*bench.store, 4), first);
    receive(*main.store, 4);
    EXPECT_TRUE(bothHave(5, 1));
}

TEST(StoreShop, ARestoreLeavesTheActivityLogOnEveryComputer) {
    Main main;
    const QString customer = main.store->upsertCustomer({.name = "Bo"})->id;
    main.store->createJob(customer, {}, "Broken");
    ASSERT_FALSE(main.store->activity.empty());
    Member bench(main);
    finished(main.store->importJson(QByteArray::fromStdString(main.store->toJson())));
    finished(main.network->link().shopChanged());
    main.store->upsertCustomer({.name = "Came later"});
    EXPECT_TRUE(comesTrue([&] { return bench.store->customers.size() == 2; }));
    EXPECT_EQ(recordsOf(*bench.store), recordsOf(*main.store));
}

// So many that they are read on another thread.
TEST(StoreShop, AMemberThatWasAwayTakesManyChangesAtOnce) {
    Main main;
    for (int i = 0; i < 300; ++i) main.store->upsertCustomer({.name = "Bo", .notes = QString(500, 'x')});
    Member bench(main);
    ASSERT_TRUE(comesTrue([&] { return bench.store->customers.size() == 300; }));
    finished(bench.network->stop());

    Records<Customer>& customers = main.store->customers;
    const Ref<Customer> last = customers.back();
    const auto edit = [&](auto change) {
        {
            const AppStore::Edit all(*main.store);
            change();
        }
        finished(main.network->link().shopChanged());
    };
    edit([&] {
        for (size_t i = 0; i + 1 < customers.size(); ++i) {
            Customer other = *customers[i];
            other.phone = "12345678";
            customers[i] = std::make_shared<const Customer>(other);
        }
    });
    edit([&] { customers.pop_back(); });
    edit([&] { customers.push_back(last); }); // deleted and brought back
    Customer own = *bench.store->customers[0];
    own.email = "bo@example.com";
    bench.store->upsertCustomer(own);
    finished(bench.network->link().shopChanged());

    bench.network->start();
    EXPECT_TRUE(comesTrue([&] { return main.store->customers[0]->email == own.email; }));
    EXPECT_TRUE(comesTrue([&] { return withoutFile(*bench.store) == withoutFile(*main.store); }));
    EXPECT_EQ(bench.store->customers[0]->phone, "12345678");
    EXPECT_EQ(bench.store->customers.size(), 300u);
}
