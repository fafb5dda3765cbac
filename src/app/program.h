#pragma once

#include "util/notifier.h"
#include "util/task.h"

#include <memory>

class AppStore;
class MainRuntime;
class QObject;
class ShopLink;
class Window;

// The program from opening the shop's data to releasing it, whatever the window shows meanwhile.
class Program {
public:
    Program();
    ~Program();
    void showWindow(); // in front of everything, wherever it was

private:
    Task<> open();
    Task<> joinNetwork();
    Task<> takePlace();
    Task<> settleLostData();
    void explain(const QString& failure); // the data can't be opened
    void followLanguageAndTextSize();
    void followWindowState();
    void stayReachable(); // while this is the shop's main computer
    bool mayClose();
    void askToQuit();
    Task<> quit();
    Task<bool> mayQuit();
    Task<bool> leavesUnsaved(); // asks first

    std::unique_ptr<AppStore> shop;
    std::unique_ptr<ShopLink> network;
    std::unique_ptr<Window> window;
    std::unique_ptr<MainRuntime> runtime;
    std::unique_ptr<QObject> quitRequests;
    Notifier::Subscription following, followingData, followingShop, followingNetwork;
    bool quitting = false, released = false, settling = false, inNetwork = false;
    bool wholeProgram = false; // is to end, not only its window
};
