#include "data/changes.h"
#include "data/store.h"
#include "models/big_json.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/memory.h"
#include "util/files.h"

#include <QCoreApplication>
#include <QFile>
#include <QStandardPaths>
#include <QTemporaryDir>

// What a shop of many years feels when it opens and saves.

namespace {
std::unique_ptr<AppStore> open(const QString& folder) {
    QFile::remove(folder + "/quelmo.lock"); // of the run before
    return QCoro::waitFor(AppStore::openIn(folder));
}

// How long a save keeps the interface from doing anything else.
double longestStop(AppStore& store) {
    using Clock = std::chrono::steady_clock;
    double longest = 0;
    auto last = Clock::now();
    QTimer ticks;
    ticks.callOnTimeout([&] {
        const auto now = Clock::now();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(now - last).count());
        last = now;
    });
    ticks.start(0);
    store.changed();
    if (!QCoro::waitFor(store.flush())) std::exit(1);
    return longest;
}

int editOneJob(AppStore& store) {
    store.setPickup(store.jobs[store.jobs.size() / 2], Time::now());
    return 0;
}
} // namespace

int main(int argc, char** argv) {
    QStandardPaths::setTestModeEnabled(true);
    QCoreApplication app(argc, argv);
    QTemporaryDir folder;
    const std::string text = makeBigShop().text();
    writeFile(folder.filePath("quelmo_data.json"), QByteArray::fromStdString(text));

    const double reading = milliseconds(10, [&] { return ShopDocument::read(BigJson(text)); });
    const double opening = milliseconds(10, [&] { return open(folder.path()); });
    figure("open_shop", opening, "ms");
    figure("open_shop_vs_read", opening / reading, "times");

    const auto store = open(folder.path());
    const double encoding = milliseconds(3, [&] { return store->toJson(); });
    double stop = 0; // the first save is the one that used to be the worst
    for (int i = 0; i < 8; ++i) stop = std::max(stop, longestStop(*store));
    figure("save_blocks_ms", stop, "ms");
    figure("save_blocks_vs_encode", stop / encoding, "times");
    figure("memory_after_saves_vs_file", residentBytes() / double(text.size()), "times");
    figure("edit_ms", milliseconds(20, [&] { return editOneJob(*store); }), "ms");

    const ShopData before = *store;
    editOneJob(*store);
    const auto find = [&] {
        int found = 0;
        eachChange(before, *store, [&](const char*, const auto&, const auto&) { ++found; });
        if (found != 1) std::exit(1); // figures of a wrong result are worth nothing
        return found;
    };
    figure("find_changes_ms", milliseconds(20, find), "ms");
}
