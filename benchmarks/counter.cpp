#include "data/store.h"
#include "support/big_shop.h"
#include "support/figure.h"
#include "support/measure_screens.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <QApplication>
#include <QKeyEvent>
#include <cstdlib>

// A scanner at the counter of a shop with 20,000 articles: from its first key until the article is painted in
// the sale.

static void type(int key, const QString& text) {
    QKeyEvent down(QEvent::KeyPress, key, Qt::NoModifier, text),
        up(QEvent::KeyRelease, key, Qt::NoModifier, text);
    for (QKeyEvent* event : {&down, &up}) QCoreApplication::sendEvent(QApplication::focusWidget(), event);
    QCoreApplication::processEvents(); // the next key comes when this one has had its effect
}

static QString codeOf(int article) { return QString::number(5'700'000'000'000 + article); }

static void fillShop(AppStore& shop) {
    static_cast<ShopData&>(shop) = makeBigShop().data;
    shop.items.clear();
    for (int i = 0; i < 20'000; ++i)
        shop.items.push_back(std::make_shared<PriceItem>(PriceItem{.name = QString("Article %1").arg(i),
                                                                   .sku = QString("SKU-%1").arg(i),
                                                                   .barcode = codeOf(i),
                                                                   .price = 10,
                                                                   .stock = 5,
                                                                   .supplier = "Nordic Parts"}));
}

static void measure(Window& window) {
    openPage(counterPage);
    turn();
    int article = 19'990;
    const double scan = milliseconds(5, [&] {
        for (const QChar digit : codeOf(article++)) type(digit.unicode(), digit);
        type(Qt::Key_Return, "\r");
        turn();
        return 0;
    });
    // Figures of a wrong result are worth nothing.
    if (!wordsIn(*window.top()).contains("Article 19994")) std::exit(1);
    figure("counter_scan_ms", scan, "ms");
}

int main(int argc, char** argv) { return measureScreens(argc, argv, fillShop, measure); }
