#include "data/device_catalog.h"
#include "data/store.h"
#include "support/big_shop.h"
#include "support/measure_screens.h"
#include "support/typing.h"
#include "ui/checkin/check_in.h"
#include "ui/frame/global_search.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QApplication>
#include <QLineEdit>

// From the key to the painted result, for each letter typed into a search over a big shop.

static void fillShop(AppStore& shop) {
    static_cast<ShopData&>(shop) = makeBigShop().data;
    DeviceCatalog::load();
}

static void measure(Window& window) {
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
    pressKey(0, "Nobody known");
    pressKey(Qt::Key_Return, "\r"); // a new customer, with a look for the same phone number elsewhere
    const double duplicates = worstLetter("12345678");
    pressKey(Qt::Key_Return, "\r");
    pressKey(Qt::Key_Return, "\r");
    const double models = worstLetter("iphone 13");
    const double worst = std::max({jobs, everything, customers, duplicates, models});
    figure("search_letter_worst_ms", worst, "ms");
}

int main(int argc, char** argv) { return measureScreens(argc, argv, fillShop, measure); }
