#pragma once

#include "support/shop.h"
#include "support/user.h"
#include "ui/frame/doors.h"
#include "ui/kit/window.h"

#include <gtest/gtest.h>

// A screen on a shop of its own, with somebody in front of it.
class ScreenTest : public testing::Test {
protected:
    ScreenTest() {
        store = &*shop;
        hangDoors(); // a test may put its own answer behind one
    }
    ~ScreenTest() override {
        user.reset();
        window.reset();
        store = nullptr;
    }

    User& open(Element screen, QSize size = {1440, 900}) {
        user.reset();
        window = std::make_unique<Window>(std::move(screen));
        window->resize(size);
        user = std::make_unique<User>(*window);
        return *user;
    }
    void resize(QSize size) {
        window->resize(size);
        settle();
    }

    TestShop shop;
    std::unique_ptr<Window> window;
    std::unique_ptr<User> user;
};
