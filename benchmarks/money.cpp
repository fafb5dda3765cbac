/*
 * Times six questions to the store, from the takings of a day to the reports of twelve months.
 * measure is a coroutine that main starts before it enters the event loop, and which ends that
 * loop when the last figure is out. The questions are first asked once to see that they find
 * something.
 */
#include "data/business_report.h"
#include "data/store.h"
#include "data/takings.h"
#include "data/today.h"
#include "support/big_shop.h"
#include "support/figure.h"

#include <QCoreApplication>
#include <QTemporaryDir>
#include <cstdlib>

// What the screens ask the store anew after every change.
static Task<> measure(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    static_cast<ShopData&>(*shop) = makeBigShop().data;

    // A fixed day, because the answers would otherwise change with the date on which the program
    // runs.
    const Time day = Time::local(2024, 12, 17, 12);
    const auto today = [&] { return buildToday(*shop, "Maja", day, TodayView::owner); };
    const auto year = [&] { return BusinessReport::build(*shop, Time::local(2023), Time::local(2024)); };
    const auto months = [&] { return BusinessReport::monthly(*shop, day, 12); };
    // Figures of a wrong result are worth nothing.
    if (takings(*shop, day).total() <= 0 || shop->jobCounts().open == 0 || today().needs.isEmpty() ||
        year().net() <= 0 || months().last().net() <= 0)
        std::exit(1);
    figure("day_takings_ms", milliseconds(20, [&] { return takings(*shop, day); }), "ms");
    figure("sidebar_counts_ms", milliseconds(20, [&] { return shop->jobCounts(); }), "ms");
    figure("today_ms", milliseconds(20, today), "ms");
    figure("bell_ms", milliseconds(20, [&] { return attentionCounts(*shop, day); }), "ms");
    figure("year_report_ms", milliseconds(20, year), "ms");
    figure("twelve_months_ms", milliseconds(20, months), "ms");
    // Without this, app.exec() in main would go on waiting after the last figure.
    QCoreApplication::quit();
}

int main(int argc, char** argv) {
    QCoreApplication app(argc, argv);
    // The folder belongs to main, so it outlasts the store that measure opens in it.
    const QTemporaryDir folder;
    const auto measuring = measure(folder.path());
    return app.exec();
}
