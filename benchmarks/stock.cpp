#include "data/store.h"
#include "support/measure_screens.h"
#include "support/typing.h"
#include "ui/frame/shell.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"
#include "ui/stock/stocktake.h"

#include <QLineEdit>

// A price list of 20,000 articles: how soon it, the picker and the stocktake stand there, and what each
// letter of their searches takes.

static Records<PriceItem> manyArticles() {
    const QStringList kinds{"Screen", "Battery", "Charging port", "Back glass", "Camera"},
        makers{"iPhone", "Galaxy", "Pixel", "Redmi"}, suppliers{"Fjordline Parts", "Nordkomp Supply"};
    Records<PriceItem> all;
    for (int i = 0; i < 20'000; ++i)
        all.push_back(std::make_shared<PriceItem>(
            PriceItem{.name = kinds[i % 5] + " " + makers[i % 4] + " " + QString::number(i % 997),
                      .sku = QString("ART-%1").arg(i, 5, 10, QChar('0')),
                      .barcode = QString::number(5'700'000'000'000 + i),
                      .location = QString("B%1").arg(i % 40),
                      .price = 100.0 + i % 900,
                      .cost = 40.0 + i % 300,
                      .stock = i % 9,
                      .minStock = 3,
                      .supplier = suppliers[i % 2]}));
    return all;
}

template <class Open, class Close> static double opening(Open open, Close close) {
    double best = 1e9;
    for (int round = 0; round < 7; ++round) {
        best = std::min(best, milliseconds(1, [&] { return open(), turn(), 0; }));
        close();
        turn();
    }
    return best;
}

static void measureDialog(Window& window, const char* opened, const char* letter, Task<> (*show)()) {
    const auto open = [show] {
        startFlow(show());
        do turn();
        while (!qobject_cast<QLineEdit*>(QApplication::focusWidget())); // its search can be typed into
    };
    const auto close = [&window] { window.top()->askToLeave(); };
    figure(opened, opening(open, close), "ms");
    open();
    turn();
    if (!wordsIn(*window.top()).contains("Back glass")) std::exit(1);
    figure(letter, worstLetter("screen ip"), "ms");
    close();
    turn();
}

static Task<> pickArticle() { co_await pickPriceItem({}); }

static Task<> measure(QString folder) {
    const auto shop = co_await AppStore::openIn(folder);
    shop->addPriceItems(manyArticles());
    store = shop.get();
    {
        Window window(view<Shell>());
        window.resize(1440, 900);
        window.show();
        window.activateWindow();
        turn();
        const auto leave = [] { openPage(settingsPage); };
        leave();
        turn();
        // Nothing is ready for the search yet.
        figure("price_list_first_open_ms", milliseconds(1, [] { return openPage(priceListPage), turn(), 0; }),
               "ms");
        leave();
        turn();
        figure("price_list_open_ms", opening([] { openPage(priceListPage); }, leave), "ms");
        openPage(priceListPage);
        turn();
        window.findChild<QLineEdit*>("price-list-search")->setFocus();
        figure("price_list_letter_ms", worstLetter("screen ip"), "ms");
        measureDialog(window, "article_picker_open_ms", "article_picker_letter_ms", pickArticle);
        measureDialog(window, "stocktake_open_ms", "stocktake_letter_ms", showStocktake);
    }
    store = nullptr;
    QCoreApplication::quit();
}

int main(int argc, char** argv) { return measureScreens(argc, argv, measure); }
