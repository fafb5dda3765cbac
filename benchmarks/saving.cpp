#include "data/changes.h"
#include "data/store.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/longest_stop.h"
#include "support/memory.h"
#include "util/files.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

// What a change costs in a shop of many years, from the edit to the disk.

namespace {
double stopWhileSaving(AppStore& store) {
    return longestStop([&] {
        store.changed();
        if (!QCoro::waitFor(store.flush())) std::exit(1);
    });
}

int editOneJob(AppStore& store) {
    store.setPickup(store.jobs[store.jobs.size() / 2], Time::now());
    return 0;
}

int measure(const QString& folder) {
    const auto store = QCoro::waitFor(AppStore::openIn(folder));
    if (store->jobs.empty()) return 1;
    double stop = 0; // the first save was often the worst
    for (int i = 0; i < 8; ++i) stop = std::max(stop, stopWhileSaving(*store));
    const double memory = residentBytes() / double(QFileInfo(store->dataPath()).size());
    figure("save_blocks_ms", stop, "ms");
    figure("save_blocks_vs_encode", stop / milliseconds(3, [&] { return store->toJson(); }), "times");
    figure("memory_after_saves_vs_file", memory, "times");

    figure("edit_ms", milliseconds(20, [&] { return editOneJob(*store); }), "ms");
    const ShopData before = *store;
    editOneJob(*store);
    const auto count = [&] {
        int found = 0;
        eachChange(before, *store, [&](const char*, const auto&, const auto&) { ++found; });
        if (found != 1) std::exit(1); // figures of a wrong result are worth nothing
        return found;
    };
    figure("find_changes_ms", milliseconds(20, count), "ms");
    return 0;
}
} // namespace

int main(int argc, char** argv) {
    QStandardPaths::setTestModeEnabled(true);
    QCoreApplication app(argc, argv);
    if (argc > 1) { // a program of its own, whose memory doesn't count
        writeFile(QString(argv[1]) + "/quelmo_data.json", QByteArray::fromStdString(makeBigShop().text()));
        return 0;
    }
    const QTemporaryDir folder;
    if (QProcess::execute(app.applicationFilePath(), {folder.path()}) != 0) return 1;
    return measure(folder.path());
}
