/*
 * Compares opening a shop through AppStore::openIn with merely reading the same text into a
 * ShopDocument, each as the best of ten runs. The ratio tells how much the store adds to the
 * parsing, whatever the speed of the machine.
 */
#include "data/store.h"
#include "models/big_json.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "util/files.h"

#include <QCoreApplication>
#include <QFile>
#include <QStandardPaths>
#include <QTemporaryDir>

// How soon a shop of many years is open.

namespace {
// Blocks until the coroutine is done, so the whole opening is timed.
std::unique_ptr<AppStore> open(const QString& folder) {
    QFile::remove(folder + "/quelmo.lock"); // of the run before
    return QCoro::waitFor(AppStore::openIn(folder));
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
}
