#pragma once

#include "util/notifier.h"
#include "util/task.h"

#include <memory>

class AppStore;
class ShopLink;
class Window;

// The program from opening the shop's data to releasing it, whatever the window shows meanwhile.
class Program {
public:
    Program();
    ~Program();

private:
    Task<> open();
    Task<> joinNetwork();
    Task<> takePlace();
    Task<> settleLostData();
    void explain(const QString& failure); // the data can't be opened
    void followLanguageAndTextSize();
    void followWindowState();
    bool mayClose();
    Task<> quit();

    std::unique_ptr<AppStore> shop;
    std::unique_ptr<ShopLink> network;
    std::unique_ptr<Window> window;
    Notifier::Subscription following, followingData;
    bool quitting = false, released = false, settling = false, inNetwork = false;
};
