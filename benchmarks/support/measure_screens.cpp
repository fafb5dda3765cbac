/*
 * Runs a measurement inside a live program: a coroutine opens the shop, fills it, publishes it as
 * store, shows the window and calls measure, then quits the event loop that measureScreens waits
 * in.
 */
#include "support/measure_screens.h"
#include "data/store.h"
#include "ui/frame/shell.h"
#include "ui/kit/window.h"

#include <QApplication>
#include <QTemporaryDir>

void turn() {
    for (int i = 0; i < 3; ++i) QCoreApplication::processEvents();
    // Objects given to deleteLater() wait for the event loop, so they are deleted here explicitly.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

static Task<> run(QString folder, std::function<void(AppStore&)> fillShop,
                  std::function<void(Window&)> measure) {
    const auto shop = co_await AppStore::openIn(folder);
    fillShop(*shop);
    store = shop.get();
    {
        // The inner block destroys the window while store still points to the shop.
        Window window(view<Shell>());
        window.resize(1440, 900);
        window.show();
        window.activateWindow();
        turn();
        measure(window);
    }
    store = nullptr;
    QCoreApplication::quit();
}

int measureScreens(int argc, char** argv, const std::function<void(AppStore&)>& fillShop,
                   const std::function<void(Window&)>& measure) {
    QApplication app(argc, argv);
    const QTemporaryDir folder;
    const auto measuring = run(folder.path(), fillShop, measure);
    return QApplication::exec();
}
