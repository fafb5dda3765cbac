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

    Ref<Customer> addCustomer(const QString& name) {
        const auto customer = std::make_shared<Customer>();
        customer->name = name;
        shop->upsertCustomer(customer);
        return customer;
    }

    Ref<Device> addDevice(const Ref<Customer>& owner, DeviceType type, const QString& serial = {}) {
        const auto device = std::make_shared<Device>();
        device->customerId = owner->id;
        device->type = type;
        device->serial = serial;
        shop->upsertDevice(device);
        return device;
    }

    Ref<PriceItem> addPart(const QString& name, double price, int stock) {
        const auto part = std::make_shared<PriceItem>();
        part->name = name;
        part->price = price;
        part->stock = stock;
        shop->items.push_back(part);
        return part;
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
