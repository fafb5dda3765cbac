#pragma once

#include "data/device_catalog.h"
#include "support/shop.h"
#include "support/user.h"
#include "ui/checkin/check_in.h"
#include "ui/kit/layout.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

// Somebody at the counter of a shop who has the check-in page open.
class Counter : public testing::Test {
protected:
    Counter() {
        store = &*shop;
        DeviceCatalog::load();
        openWindow();
    }
    ~Counter() override {
        window.reset();
        store = nullptr;
    }

    void openWindow() {
        window = std::make_unique<Window>(space(1));
        window->resize(1000, 700);
        user = std::make_unique<User>(*window);
    }

    void checkIn(const QString& customerId = {}, const QString& deviceId = {}) {
        made.reset();
        isOpen = true;
        const auto flow = [=, this]() -> Task<> {
            made = co_await showCheckIn(customerId, deviceId);
            isOpen = false;
        };
        startFlow(kept(flow));
        user->waitToSee("Check in a device");
    }
    Ref<Job> newJob() {
        user->waitFor([&] { return !isOpen; }, "the page to close");
        return made ? store->job(made->id) : Ref<Job>();
    }

    // What a shop has that nothing was done in.
    struct Counts {
        size_t customers, devices, jobs;
        int nextNumber;
        bool operator==(const Counts&) const = default;
    };
    static Counts counts() {
        return {store->customers.size(), store->devices.size(), store->jobs.size(),
                store->settings.nextJobNumber};
    }

    TestShop shop;
    std::unique_ptr<Window> window;
    std::unique_ptr<User> user;
    std::optional<NewJob> made;
    bool isOpen = false;
};
