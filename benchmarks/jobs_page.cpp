#include "data/edit.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/measure_screens.h"
#include "support/ten_years.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QApplication>
#include <QKeyEvent>
#include <cstdlib>

// The lists of a shop of many years: opening them, what follows from every change of the shop, and from each
// letter that is typed.

template <class Act> static double untilPainted(Act act) {
    return milliseconds(5, [&] {
        act();
        turn();
        return 0;
    });
}

// A page and its list, with a letter more in the search each time.
static void measureRecords(Window& window, PageIndex page, const char* opening, const char* typing) {
    const double both = untilPainted([=] {
        openPage(settingsPage);
        turn();
        openPage(page);
    });
    figure(opening, both - untilPainted([] { openPage(settingsPage); }), "ms");
    openPage(page);
    untilPainted([] {});
    QWidget* search = nullptr;
    for (QWidget* one : window.findChildren<QWidget*>())
        if (one->objectName() == "records-search" && one->isVisible()) search = one;
    if (!search) std::exit(1);
    search->setFocus();
    const auto type = [&] {
        QKeyEvent letter(QEvent::KeyPress, Qt::Key_E, Qt::NoModifier, "e");
        QKeyEvent back(QEvent::KeyPress, Qt::Key_Backspace, Qt::NoModifier);
        static bool there = false;
        QCoreApplication::sendEvent(search, (there = !there) ? &letter : &back);
    };
    untilPainted(type);
    figure(typing, untilPainted(type), "ms");
}

static void fillShop(AppStore& shop) {
    static_cast<ShopData&>(shop) = makeBigShop().data;
    addSecondDevices(shop);
}

static void measure(Window& window) {
    const auto open = [] {
        openPage(settingsPage);
        turn();
        openPage(jobsPage);
    };
    const double both = untilPainted(open), there = untilPainted([] { openPage(settingsPage); });
    openPage(jobsPage);
    untilPainted([] {});
    // Figures of a wrong result are worth nothing.
    if (!wordsIn(*window.top()).contains("J-2024-")) std::exit(1);
    const auto change = [] { edit([](AppStore& shop) { shop.touch(shop.change(shop.jobs.front())); }); };
    figure("jobs_page_open_ms", both - there, "ms");
    figure("jobs_page_after_change_ms", untilPainted(change), "ms");
    measureRecords(window, customersPage, "customers_page_open_ms", "customers_search_letter_ms");
    measureRecords(window, devicesPage, "devices_page_open_ms", "devices_search_letter_ms");
}

int main(int argc, char** argv) { return measureScreens(argc, argv, fillShop, measure); }
