#include "network/shop_link.h"
#include "support/wait.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

// The way of a computer through a shop, as the screens drive it.

namespace {
struct Computer {
    QTemporaryDir folder;
    std::unique_ptr<AppStore> store = finished(AppStore::openIn(folder.path()));
    std::unique_ptr<ShopLink> link = std::make_unique<ShopLink>(*store);
    Computer() { finished(link->start()); }
    ~Computer() { finished(link->close()); }
    bool has(const QString& file) const { return QFile::exists(store->mediaFile(file)); }
};
} // namespace

TEST(ShopLink, AComputerJoinsWorksAndIsRemoved) {
    Computer main, bench;
    const auto customer = main.store->upsertCustomer({.name = "Bo"});
    bench.store->upsertCustomer({.name = "Somebody from before"});

    JoinInvite invite = finished(main.link->addDevice());
    EXPECT_EQ(JoinInvite::fromQr(invite.toQr()), invite);
    invite.addresses = QStringList{"127.0.0.1"};
    QString digits;
    auto joining = bench.link->join(invite, "Bench", [&](const QString& shown) { digits = shown; });
    ASSERT_TRUE(comesTrue([&] { return !main.link->view().joiningName.isEmpty(); }));
    EXPECT_EQ(main.link->view().joiningDigits, digits);
    finished(main.link->answerJoin(true));
    finished(std::move(joining));
    ASSERT_TRUE(comesTrue([&] { return bench.link->view().connection == LinkStatus::connected; }));
    EXPECT_EQ(main.link->view().role, LinkRole::main);
    EXPECT_TRUE(comesTrue([&] { return main.link->view().devices == 1; }));
    // What was here before is kept aside; the shop is the main computer's.
    EXPECT_EQ(QDir(bench.folder.path()).entryList({"quelmo-before-joining-*.zip"}).size(), 1);
    ASSERT_EQ(bench.store->customers.size(), 1u);
    EXPECT_EQ(bench.store->customers[0]->id, customer->id);

    // A job, its real number and its photo.
    const QString job = bench.store->createJob(customer->id, {}, "Broken")->id;
    EXPECT_TRUE(AppStore::isTempNumber(bench.store->job(job)->number));
    finished(bench.store->addPhoto(bench.store->job(job), "picture", "jpg"));
    const auto number = finished(bench.link->waitForNumber([&] { return bench.store->job(job)->number; }));
    ASSERT_TRUE(number);
    EXPECT_FALSE(AppStore::isTempNumber(*number));
    ASSERT_TRUE(comesTrue([&] { return main.store->job(job) && !main.store->job(job)->photos.isEmpty(); }));
    EXPECT_EQ(main.store->job(job)->number, *number);
    EXPECT_TRUE(main.has(main.store->job(job)->photos[0].file));
    finished(main.store->addPhoto(main.store->job(job), "another", "jpg"));
    EXPECT_TRUE(comesTrue([&] {
        const auto& photos = bench.store->job(job)->photos;
        return photos.size() == 2 && bench.has(photos[1].file);
    }));

    finished(main.link->removeDevice(QString::fromStdString(main.link->devices().at(0).id)));
    EXPECT_TRUE(comesTrue([&] { return bench.link->view().role == LinkRole::solo; }));
    EXPECT_TRUE(bench.store->jobs.empty());
    EXPECT_EQ(QDir(bench.folder.path()).entryList({"quelmo-before-removal-*.zip"}).size(), 1);
    EXPECT_TRUE(QDir(bench.store->mediaDir()).isEmpty());
    EXPECT_EQ(main.store->jobs.size(), 1u);
}
