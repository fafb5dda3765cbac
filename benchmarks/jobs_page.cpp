#include "data/store.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "ui/checkin/check_in.h"
#include "ui/frame/global_search.h"
#include "ui/frame/pages.h"
#include "ui/frame/shell.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QWheelEvent>
#include <cstdlib>

// What somebody at the counter of a shop of many years waits for.

// Everything that follows from an event, up to the painted picture.
template <class Act> static double untilPainted(Act act) {
    return milliseconds(1, [&] {
        act();
        for (int round = 0; round < 4; ++round) QCoreApplication::processEvents();
        return 0;
    });
}

static void expect(const Window& window, const QString& words) {
    if (wordsIn(*window.top()).contains(words)) return;
    std::fprintf(stderr, "\"%s\" isn't shown\n", qPrintable(words));
    std::exit(1); // figures of a wrong result are worth nothing
}

// The slowest of all letters typed and taken back, each with everything that follows up to the painted
// picture.
static double worstLetter(Window& window, const QString& field, const QString& text, const QString& shown) {
    auto* edit = window.findChild<QLineEdit*>(field);
    edit->setFocus();
    std::vector<double> best(size_t(2 * text.size()), 1e300);
    // A letter counts as slow only when it is slow again: what else the machine does isn't ours.
    for (int round = 0; round < 5; ++round) {
        size_t at = 0;
        const auto press = [&](int key, const QString& letter) {
            const double time = untilPainted([&] {
                QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, letter);
                QCoreApplication::sendEvent(edit, &event);
            });
            best[at] = std::min(best[at], time);
            ++at;
        };
        for (const QChar letter : text) press(letter.toUpper().unicode(), letter);
        expect(window, shown);
        for (int i = 0; i < text.size(); ++i) press(Qt::Key_Backspace, {});
    }
    return std::ranges::max(best);
}

static void measure(Window& window) {
    figure("jobs_page_open_ms", untilPainted([] { shellGoTo(jobsPage); }), "ms");
    expect(window, "J-2024-");

    double worst = 0;
    for (const char* text : {"anna", "e", "j-2024-01", "2024", "capacitor"})
        worst = std::max(worst, worstLetter(window, "jobs-search", text, "J-2024-"));
    showGlobalSearch();
    untilPainted([] {});
    for (const char* text : {"anna berg", "e", "2024-01", "555"})
        worst = std::max(worst, worstLetter(window, "global-search", text, "J-2024-"));
    window.top()->askToLeave();
    untilPainted([] {});

    figure("jobs_page_after_change_ms", untilPainted([] { store->touch(store->jobs.front()); }), "ms");

    showCheckIn();
    untilPainted([] {});
    for (const char* text : {"anna berg", "e", "555"})
        worst = std::max(worst, worstLetter(window, "checkin-customer", text, "@example.com"));
    figure("search_letter_worst_ms", worst, "ms");
}

static Task<> run(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    static_cast<ShopData&>(*shop) = makeBigShop().data;
    store = shop.get();
    Window window(view<Shell>());
    window.resize(1440, 900);
    window.show();
    untilPainted([] {});
    measure(window);
    std::fflush(stdout);
    std::_Exit(0); // nothing here is to be saved
}

int main(int argc, char** argv) {
    QStandardPaths::setTestModeEnabled(true);
    QApplication app(argc, argv);
    const QTemporaryDir folder;
    const auto running = run(folder.path());
    return app.exec();
}
