#include "data/device_catalog.h"
#include "data/store.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "ui/checkin/check_in.h"
#include "ui/frame/global_search.h"
#include "ui/frame/shell.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTemporaryDir>
#include <map>

// From the key to the painted result, for each letter typed into a search over a big shop.

static void turn() {
    for (int i = 0; i < 3; ++i) QCoreApplication::processEvents();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

static void press(int key, const QString& text) {
    QWidget* field = QApplication::focusWidget();
    if (!field) std::abort();
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
    QCoreApplication::sendEvent(field, &event);
    turn();
}

// The slowest letter; each is typed several times, since what else the machine does isn't ours.
static double worstLetter(const QString& words) {
    std::map<int, double> best;
    for (int round = 0; round < 5; ++round) {
        for (int i = 0; i < words.size(); ++i) {
            const double time = milliseconds(1, [&] { return press(0, words.mid(i, 1)), 0; });
            best[i] = round ? std::min(best[i], time) : time;
        }
        for (int i = 0; i < words.size(); ++i) press(Qt::Key_Backspace, {});
    }
    double worst = 0;
    for (const auto& [letter, time] : best) worst = std::max(worst, time);
    return worst;
}

static Task<> measure(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    static_cast<ShopData&>(*shop) = makeBigShop().data;
    store = shop.get();
    DeviceCatalog::load();
    {
        Window window(view<Shell>());
        window.resize(1440, 900);
        window.show();
        window.activateWindow();
        turn();
        openPage(jobsPage);
        turn();
        window.findChild<QLineEdit*>("jobs-search")->setFocus();
        const double jobs = std::max(worstLetter("anna 22"), worstLetter("j-2024-01"));
        startFlow(showGlobalSearch());
        turn();
        const double everything = std::max(worstLetter("anna 22"), worstLetter("2024-01"));
        window.top()->askToLeave();
        turn();
        startFlow([]() -> Task<> { co_await showCheckIn(); }());
        turn();
        const double customers = worstLetter("anna 22");
        press(0, "Nobody known");
        press(Qt::Key_Return, "\r"); // a new customer, with a look for the same phone number elsewhere
        const double duplicates = worstLetter("12345678");
        press(Qt::Key_Return, "\r");
        press(Qt::Key_Return, "\r");
        const double models = worstLetter("iphone 13");
        const double worst = std::max({jobs, everything, customers, duplicates, models});
        figure("search_letter_worst_ms", worst, "ms");
    }
    store = nullptr;
    QCoreApplication::quit();
}

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    const QTemporaryDir folder;
    const auto measuring = measure(folder.path());
    return QApplication::exec();
}
