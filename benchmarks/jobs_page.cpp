#include "data/edit.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "ui/frame/shell.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QApplication>
#include <QTemporaryDir>
#include <cstdlib>

// The jobs page of a shop of many years: opening it, and what follows from every change of the shop.

template <class Act> static double untilPainted(Act act) {
    return milliseconds(5, [&] {
        act();
        for (int round = 0; round < 4; ++round) QCoreApplication::processEvents();
        return 0;
    });
}

static Task<> measure(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    static_cast<ShopData&>(*shop) = makeBigShop().data;
    store = shop.get();
    {
        Window window(view<Shell>());
        window.resize(1440, 900);
        window.show();
        const auto open = [] {
            openPage(settingsPage);
            for (int round = 0; round < 4; ++round) QCoreApplication::processEvents();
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
