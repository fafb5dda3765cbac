#include "app/program.h"
#include "data/edit.h"
#include "data/folders.h"
#include "support/figure.h"
#include "support/ten_years.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "util/files.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

// The whole program with ten years of data: until its first page can be used, and until a change made in the
// last moment is on the disk.

namespace {

const QString lastWords = "Typed just before quitting";

int makeShop() { // in a program of its own, so that nothing is in memory already
    writeFile(shopFolder() + "/quelmo_data.json", QByteArray::fromStdString(makeTenYears().text()));
    return 0;
}

int work() {
    QElapsedTimer clock;
    clock.start();
    Program program;
    QTimer watch;
    watch.callOnTimeout([&] {
        if (!store || !wordsIn(*Window::current()->top()).contains("Today")) return;
        figure("first_page_ms", double(clock.elapsed()), "ms");
        watch.stop();
        edit([](AppStore& shop) { shop.change(shop.jobs.front()).findings = lastWords; });
        clock.restart();
        QCoreApplication::quit();
    });
    watch.start(5);
    const int result = QApplication::exec();
    figure("quit_ms", double(clock.elapsed()), "ms");
    return result;
}

int look() {
    const QByteArray kept = readFile(shopFolder() + "/quelmo_data.json");
    return kept.contains(lastWords.toUtf8()) ? 0 : 1;
}

} // namespace

int main(int argc, char** argv) {
    if (argc > 1) {
        QStandardPaths::setTestModeEnabled(true);
        QApplication app(argc, argv);
        QGuiApplication::setQuitOnLastWindowClosed(false);
        const QString step = argv[1];
        return step == "make" ? makeShop() : step == "work" ? work() : look();
    }
    const QTemporaryDir home;
    qputenv("HOME", home.path().toUtf8());
    for (const char* folder : {"XDG_DATA_HOME", "XDG_CONFIG_HOME"}) qunsetenv(folder);
    for (const char* step : {"make", "work", "work", "look"})
        if (QProcess::execute(argv[0], {step}) != 0) return 1;
}
