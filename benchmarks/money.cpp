#include "data/store.h"
#include "support/big_shop.h"
#include "support/figure.h"

#include <QCoreApplication>
#include <QTemporaryDir>
#include <cstdlib>

// What the screens ask the store anew after every change.
static Task<> measure(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    static_cast<ShopData&>(*shop) = makeBigShop().data;

    const Time day = shop->jobs.back()->updatedAt;
    // Figures of a wrong result are worth nothing.
    if (shop->takings(day).total() <= 0 || shop->jobCounts().open == 0) std::exit(1);
    figure("day_takings_ms", milliseconds(20, [&] { return shop->takings(day); }), "ms");
    figure("sidebar_counts_ms", milliseconds(20, [&] { return shop->jobCounts(); }), "ms");
    QCoreApplication::quit();
}

int main(int argc, char** argv) {
    QCoreApplication app(argc, argv);
    const QTemporaryDir folder;
    const auto measuring = measure(folder.path());
    return app.exec();
}
