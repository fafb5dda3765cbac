#pragma once

#include "data/store.h"
#include "support/wait.h"

#include <QTemporaryDir>
#include <memory>

// A shop of its own in a temporary folder: Danish tax in the prices, and a clock that stands still until the
// test moves it.
class TestShop {
public:
    TestShop() {
        shop->settings.applyPreset(*presetFor("DK"));
        shop->settings.technicians = {"Anna", "Bo"};
        shop->settings.defaultTechnician = "Anna";
    }

    AppStore* operator->() const { return shop.get(); }
    AppStore& operator*() const { return *shop; }

    // Puts a copy in the place of every record, as news from the shop's other computers do: what a test or a
    // screen still holds is stale then.
    void replaceRecords() {
        ShopData::eachList(*shop, [](const char*, auto& list) {
            for (auto& record : list) record = std::make_shared<std::decay_t<decltype(*record)>>(*record);
        });
    }

    // Puts a copy in the record's place, to write to: shop.change(job).promisedAt = shop.now. Nobody is told.
    template <class T> T& change(const Ref<T>& record) {
        const auto copy = std::make_shared<T>(*shop->stored(record));
        std::ranges::replace(shop->listOf<T>(), shop->stored(record), Ref<T>(copy));
        return *copy;
    }

    Ref<Customer> addCustomer(const QString& name) { return shop->upsertCustomer({.name = name}); }

    Ref<Device> addDevice(const Ref<Customer>& owner, DeviceType type, const QString& serial = {}) {
        return shop->upsertDevice({.customerId = owner->id, .type = type, .serial = serial});
    }

    Ref<PriceItem> addPart(const QString& name, double price, int stock) {
        return shop->items.emplace_back(
            std::make_shared<PriceItem>(PriceItem{.name = name, .price = price, .stock = stock}));
    }

    QString path(const QString& name) const { return folder.filePath(name); }

    // Ends the program and starts it again: everything is saved and read back.
    void reopen() {
        finished(shop->close());
        shop.reset();
        shop = finished(AppStore::openIn(folder.path()));
    }

    Time now = Time::local(2026, 3, 5, 10);

private:
    ClockOverride clock{[this] { return now; }};
    QTemporaryDir folder;
    std::unique_ptr<AppStore> shop = finished(AppStore::openIn(folder.path()));
};

// The connection of one of the shop's other computers to the main one.
struct TestMember : MemberConnection {
    QString nextTempNumber() override { return QString("T-1A2B-%1").arg(++issued); }
    bool mainReachable() const override { return reachable; }
    int issued = 0;
    bool reachable = false;
};
