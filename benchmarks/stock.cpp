/*
 * Fills a shop through AppStore::addPriceItems, then times the price list page and two dialogs
 * that search it. measureScreens runs the program and hands measure its window. Opening times are
 * the best of several rounds, while the letter times come from worstLetter once a search field has
 * the focus.
 */
#include "data/store.h"
#include "support/measure_screens.h"
#include "support/ten_years.h"
#include "support/typing.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"
#include "ui/stock/stocktake.h"

#include <QLineEdit>

// A price list of 20,000 articles: how soon it, the picker and the stocktake stand there, and what each
// letter of their searches takes.

template <class Open, class Close> static double opening(Open open, Close close) {
    double best = 1e9;
    for (int round = 0; round < 7; ++round) {
        // The turn() that lets the page paint is part of the time; closing and its own turn() stay
        // outside the clock.
        best = std::min(best, milliseconds(1, [&] { return open(), turn(), 0; }));
        close();
        turn();
    }
    return best;
}

static void measureDialog(Window& window, const char* opened, const char* letter, Task<> (*show)()) {
    const auto open = [show] {
        // The flow only begins here, so the loop below keeps the program turning until a line edit
        // has the focus. What show() opens must therefore focus one.
        startFlow(show());
        do turn();
        while (!qobject_cast<QLineEdit*>(QApplication::focusWidget())); // its search can be typed into
    };
    const auto close = [&window] { window.top()->askToLeave(); };
    figure(opened, opening(open, close), "ms");
    open();
    turn();
    // An empty dialog would give good but meaningless figures, so the run fails unless an article
    // is on show.
    if (!wordsIn(*window.top()).contains("Back glass")) std::exit(1);
    figure(letter, worstLetter("screen ip"), "ms");
    close();
    turn();
}

static Task<> pickArticle() { co_await pickPriceItem({}); }

static void fillShop(AppStore& shop) { shop.addPriceItems(manyArticles()); }

static void measure(Window& window) {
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

int main(int argc, char** argv) { return measureScreens(argc, argv, fillShop, measure); }
