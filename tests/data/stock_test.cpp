#include "data/business_report.h"
#include "support/shop.h"
#include "util/money.h"

#include <gmock/gmock.h>

#include <QHash>
#include <random>

namespace {

using testing::ElementsAre;

QStringList newestLogs(const AppStore& shop, size_t count) {
    QStringList texts;
    for (size_t i = shop.activity.size() - std::min(count, shop.activity.size()); i < shop.activity.size();
         ++i)
        texts << shop.activity[i]->text;
    return texts;
}

void expectEachIdOnce(const AppStore& shop) {
    ShopData::eachList(shop, [](const char* key, const auto& list) {
        if constexpr (requires { list[0]->id; }) {
            QSet<QString> ids;
            for (const auto& record : list) ids << record->id;
            EXPECT_EQ(size_t(ids.size()), list.size()) << key;
        }
    });
}

// With replaced records, each step is done with what a screen still holds from before.
class StockLife : public testing::TestWithParam<bool> {
protected:
    void news() {
        if (GetParam()) shop.replaceRecords();
    }
    Ref<PriceItem> addPart(const QString& name, int stock, int least, double cost, const QString& supplier) {
        return shop->upsertItem(
            {.name = name, .cost = cost, .stock = stock, .minStock = least, .supplier = supplier});
    }
    int stockOf(const Ref<PriceItem>& part) { return shop->item(part->id)->stock; }
    double costOf(const Ref<PriceItem>& part) { return shop->item(part->id)->cost; }

    TestShop shop;
};
INSTANTIATE_TEST_SUITE_P(, StockLife, testing::Values(false, true),
                         [](const auto& run) { return run.param ? "OverReplacedRecords" : "Alone"; });

TEST_P(StockLife, FromLowStockToTheShelf) {
    AppStore& s = *shop;
    const auto screen = addPart("Screen", 1, 2, 400, "Acme"), cable = addPart("Cable", 0, 1, 30, " Acme ");
    addPart("Fan", 0, 0, 20, "acme");
    addPart("Plenty", 9, 1, 20, "Acme");
    const Records<PurchaseOrder> drafts = s.draftOrdersForLowStock();
    ASSERT_EQ(drafts.size(), 2u);
    EXPECT_EQ(drafts[0]->number, "PO-2026-0001");
    EXPECT_EQ(drafts[0]->lines.size(), 2);
    EXPECT_EQ(drafts[1]->supplier, "acme");
    EXPECT_TRUE(s.draftOrdersForLowStock().empty());

    const Ref<PurchaseOrder> order = drafts[0];
    Ref<Purchase> first, edited;
    const auto edit = [&] {
        Purchase corrected = *first;
        corrected.lines[0].qty = 5;
        corrected.lines[0].unitPrice = 450;
        edited = s.savePurchase(corrected, first);
    };
    struct Step {
        const char* what;
        std::function<void()> act;
        OrderStatus status;
        int onOrder, screens, cables;
        double cost;
        size_t purchases;
    };
    using enum OrderStatus;
    const Step steps[] = {
        {"sent", [&] { s.markOrderSent(order); }, sent, 3, 1, 0, 400, 0},
        {"nothing came",
         [&] {
             EXPECT_FALSE(s.receiveOrder(order, {{0, 0}, {7, 2}}, ""));
         },
         sent, 3, 1, 0, 400, 0},
        {"two came",
         [&] {
             first = s.receiveOrder(order, {{0, 2}, {1, 0}, {7, 1}}, "");
         },
         partly, 1, 3, 0, 400, 1},
        {"saved from an old copy", [&] { s.saveOrder(*order); }, partly, 1, 3, 0, 400, 1},
        {"the rest",
         [&] {
             s.receiveOrder(order, {{0, 1}, {1, 2}}, "D-77");
         },
         received, 0, 4, 2, 400, 2},
        {"it was five for 450", edit, received, 0, 7, 2, 450, 2},
        {"saved twice", [&] { s.savePurchase(*edited); }, received, 0, 7, 2, 450, 2},
        {"never bought", [&] { s.deletePurchase(edited); }, received, 0, 2, 2, 450, 1},
        {"deleted twice", [&] { s.deletePurchase(edited); }, received, 0, 2, 2, 450, 1},
    };
    for (const Step& step : steps) {
        SCOPED_TRACE(step.what);
        news();
        step.act();
        const Ref<PurchaseOrder> now =
            s.ordersByDate()[0]->id == order->id ? s.ordersByDate()[0] : s.ordersByDate()[1];
        EXPECT_EQ(nameOf(now->status), nameOf(step.status));
        EXPECT_EQ(s.onOrder(screen->id), step.onOrder);
        EXPECT_EQ(stockOf(screen), step.screens);
        EXPECT_EQ(stockOf(cable), step.cables);
        EXPECT_EQ(costOf(screen), step.cost);
        EXPECT_EQ(s.purchases.size(), step.purchases);
        expectEachIdOnce(s);
    }
    EXPECT_EQ(first->reference, order->number);
    EXPECT_EQ(first->notes, "Received on order PO-2026-0001");

    news();
    s.deleteOrder(order);
    const size_t logged = s.activity.size();
    s.deleteOrder(order);
    EXPECT_EQ(s.activity.size(), logged);
    EXPECT_EQ(s.orders.size(), 1u);
}

TEST_P(StockLife, OfThePriceList) {
    AppStore& s = *shop;
    const auto screen = addPart("Screen", 1, 2, 400, ""), cable = addPart("cable", 6, 1, 30, "");
    const auto labour = s.upsertItem({.kind = ItemKind::service, .name = "Labour"});
    shop.change(cable).barcode = " 1234 ";
    PriceItem edited = *screen;
    news();
    edited.sku = "1234";
    edited.price = 900;
    s.upsertItem(edited);
    EXPECT_EQ(s.item(screen->id)->price, 900);
    expectEachIdOnce(s);
    EXPECT_EQ(s.itemByCode("1234 ")->id, cable->id);
    EXPECT_FALSE(s.itemByCode("  "));
    EXPECT_EQ(s.itemsSorted()[0]->name, "Labour");
    EXPECT_EQ(s.itemsSorted()[1]->name, "cable");

    news();
    s.applyStocktake({{screen, 4}, {cable, 6}, {labour, 3}});
    EXPECT_EQ(stockOf(screen), 4);
    EXPECT_THAT(newestLogs(s, 2), ElementsAre("Stocktake: Screen 1 → 4", "Stocktake done: 1 item adjusted"));
    const size_t logged = s.activity.size();
    s.applyStocktake({{screen, 4}});
    EXPECT_EQ(s.activity.size(), logged);

    news();
    s.deleteItem(screen);
    s.deleteItem(screen);
    EXPECT_FALSE(s.item(screen->id));
    EXPECT_EQ(s.activity.size(), logged + 1);
}

TEST(Purchases, SetStockAndCost) {
    struct Case {
        const char* what;
        double qty, unitPrice, rate;
        bool includesTax;
        int stock;
        double cost;
    };
    const Case cases[] = {
        {"with tax", 1, 125, 1, true, 1, 100},   {"in another currency", 1, 10, 7.45, false, 1, 74.5},
        {"for free", 1, 0, 1, false, 1, 55},     {"half a unit", 2.5, 10, 0, false, 3, 10},
        {"sent back", -1, 10, 1, false, -1, 10},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestShop shop;
        const auto part = shop.addPart("Part", 100, 0);
        shop.change(part).cost = 55;
        const auto purchase = shop->savePurchase(
            {.lines = {{.qty = c.qty, .unitPrice = c.unitPrice, .itemId = part->id}, {.qty = 3}},
             .rate = c.rate,
             .taxRate = 25,
             .amountsIncludeTax = c.includesTax});
        EXPECT_EQ(shop->stored(part)->stock, c.stock);
        EXPECT_DOUBLE_EQ(shop->stored(part)->cost, c.cost);
        shop->deletePurchase(purchase);
        EXPECT_EQ(shop->stored(part)->stock, 0);
    }
}

TEST(Purchases, EnteredTwiceAreNoticed) {
    TestShop shop;
    const auto receipt = [&](const QString& supplier, const QString& reference, double gross, int day = 5) {
        return Purchase{.date = Time::local(2026, 3, day, 9),
                        .supplier = supplier,
                        .reference = reference,
                        .lines = {{.qty = 1, .unitPrice = gross}}};
    };
    const Ref<Purchase> booked = shop->savePurchase(receipt("Acme", "A-1", 100));
    shop->savePurchase(receipt(" ACME ", "", 0));
    struct Case {
        Purchase purchase;
        bool found;
    };
    const Case cases[] = {
        {receipt(" acme", "a-1 ", 7, 1), true},
        {receipt("Acme", "", 100.009), true},
        {receipt("Acme", "", 100.01), false},
        {receipt("Acme", "", 100, 6), false},
        {receipt("Acme", "", 0), false},
        {receipt("", "A-1", 100), false},
        {*booked, false},
    };
    for (const Case& c : cases)
        EXPECT_EQ(shop->duplicateOf(c.purchase), c.found ? booked : nullptr)
            << qPrintable(c.purchase.supplier);
    EXPECT_EQ(shop->supplierNames(), QStringList("Acme"));
}

TEST(Purchases, DeliveriesOfOneOrderAndBuyInsFromOneSellerAreNotTheSame) {
    TestShop shop;
    const Ref<PurchaseOrder> order =
        shop->saveOrder({.supplier = "Acme", .lines = {{.description = "Screen", .qty = 2, .unitCost = 50}}});
    const auto once = shop->receiveOrder(order, {{0, 1}}, ""),
               again = shop->receiveOrder(order, {{0, 1}}, "");
    EXPECT_EQ(shop->duplicateOf(*again), nullptr);
    Purchase typed = *once;
    typed.id = newId();
    EXPECT_EQ(shop->duplicateOf(typed), once);

    const Ref<Customer> seller = shop.addCustomer("Maja Holm");
    const auto buyIn = [&](const char* serial) {
        const auto used = shop->buyInDevice(shop.addDevice(seller, DeviceType::phone, serial), "Passport 7",
                                            "Cash", seller, 0, 80);
        return shop->find<Purchase>(*used->purchaseId);
    };
    buyIn("1");
    EXPECT_EQ(shop->duplicateOf(*buyIn("2")), nullptr);
}

TEST_P(StockLife, ABuyInIsBookedWithItsSignatureOrNotAtAll) {
    AppStore& s = *shop;
    const AppStore::BuyIn bought{.seller = {.name = "Maja Holm"},
                                 .device = {.type = DeviceType::phone},
                                 .idDocument = "Passport 7",
                                 .method = "Card",
                                 .price = 50};
    AppStore::BuyIn unpaid = bought;
    unpaid.price = 0;
    EXPECT_THROW(finished(s.buyInSigned(unpaid, "png")), Refusal);
    EXPECT_EQ(s.customers.size() + s.devices.size() + s.purchases.size() + s.usedDevices.size(), 0u);
    EXPECT_TRUE(comesTrue([&] { return QDir(s.mediaDir()).isEmpty(); }));

    const auto used = finished(s.buyInSigned(bought, "png"));
    EXPECT_TRUE(QFile::exists(s.mediaFile(*used->signature)));
    EXPECT_EQ(s.customer(used->sellerId)->name, "Maja Holm");
    EXPECT_EQ(s.device(used->deviceId)->customerId, used->sellerId);
}

TEST_P(StockLife, OfASecondHandDevice) {
    AppStore& s = *shop;
    const auto seller = shop.addCustomer("Maja Holm");
    const auto phone = shop.addDevice(seller, DeviceType::phone, "123");
    const QString credit = s.settings.creditMethod;
    EXPECT_THROW(s.buyInDevice(phone, "  ", credit, seller, 200, 50), Refusal);
    EXPECT_THROW(s.buyInDevice(phone, "Passport 7", credit, seller, 200, 0.001), Refusal);
    EXPECT_EQ(s.purchases.size() + s.usedDevices.size() + s.activity.size(), 0u);
    EXPECT_EQ(seller->credit, 0);

    news();
    const auto used = s.buyInDevice(phone, " Passport 7 ", credit, seller, 200, 49.999);
    EXPECT_EQ(s.customer(seller->id)->credit, 50);
    EXPECT_EQ(s.purchases[0]->lines[0].description, "Phone · 123");
    EXPECT_EQ(s.purchases[0]->local().gross, 50);
    EXPECT_FALSE(s.usedDevices[0]->isSold());

    news();
    const auto sale = s.sellUsedDevice(used, "Card", 200);
    EXPECT_EQ(sale->totals().tax, 0);
    EXPECT_TRUE(s.usedDevices[0]->isSold());
    EXPECT_EQ(s.usedDevices[0]->soldPrice, 200);
    EXPECT_DOUBLE_EQ(s.usedDevices[0]->marginVat(200, 25), 30);
    news();
    EXPECT_THROW(s.sellUsedDevice(used, "Card", 200), Refusal);
    EXPECT_EQ(s.sales.size(), 1u);

    // Taken back, it owes no tax and can be sold again.
    const auto giveBack = [&](double amount) {
        news();
        s.creditSale(sale, {.amount = amount, .reason = "Dead", .settlement = Settlement::refund});
    };
    giveBack(50);
    EXPECT_TRUE(s.usedDevices[0]->isSold());
    giveBack(150);
    EXPECT_FALSE(s.usedDevices[0]->isSold());
    EXPECT_EQ(s.usedDevices[0]->returnedSales, QStringList(sale->id));
    EXPECT_EQ(s.sellUsedDevice(used, "Card", 150)->totals().gross, 150);
}

TEST(Stock, ABuyInIsCorrectedInItsPurchase) {
    TestShop shop;
    const auto seller = shop.addCustomer("Maja Holm");
    const auto phone = shop.addDevice(seller, DeviceType::phone);
    const QString credit = shop->settings.creditMethod;
    shop->buyInDevice(phone, "Passport 7", credit, seller, 0, 5000);
    Purchase corrected = *shop->purchases[0];
    corrected.lines[0].unitPrice = 500;
    shop->savePurchase(corrected, shop->purchases[0]);
    EXPECT_EQ(shop->customer(seller->id)->credit, 500);
    shop->sellUsedDevice(shop->usedDevices[0], "Card", 900);
    const auto report = BusinessReport::build(*shop, shop.now.startOfDay(), shop.now.plusDays(1));
    EXPECT_DOUBLE_EQ(report.marginTax, 80);
    EXPECT_DOUBLE_EQ(report.result(), 900 - 80 - 500);
}

TEST(Stock, ABuyInThatIsCorrectedGivesNoCreditTwice) {
    TestShop shop;
    const auto seller = shop.addCustomer("Maja Holm");
    const auto phone = shop.addDevice(seller, DeviceType::phone);
    shop->buyInDevice(phone, "Passport 7", shop->settings.creditMethod, seller, 0, 500);
    const auto correct = [&](double price, const QString& method) {
        Purchase corrected = *shop->purchases[0];
        corrected.lines[0].unitPrice = price, corrected.method = method;
        shop->savePurchase(corrected, shop->purchases[0]);
        return shop->customer(seller->id)->credit;
    };
    EXPECT_EQ(correct(500, "Cash"), 0); // the seller wanted money after all
    EXPECT_EQ(correct(400, "Cash"), 0);
    EXPECT_EQ(correct(400, shop->settings.creditMethod), 400);

    const auto repair = shop->createJob(seller->id, phone->id, "Broken");
    shop->addLine(repair, {.description = "Labour", .qty = 1, .unitPrice = 300});
    shop->payWithCredit(repair, 300);
    EXPECT_THROW(correct(200, shop->settings.creditMethod), ShopError);
    EXPECT_EQ(shop->purchases[0]->local().gross, 400);
    EXPECT_EQ(shop->customer(seller->id)->credit, 100);
}

TEST(Stock, PriceTagsFindNumbersStoredWithoutCheckDigit) {
    TestShop shop;
    shop->upsertItem({.name = "Cable", .barcode = "570123456789"});
    ASSERT_TRUE(shop->itemByCode("5701234567899"));
    EXPECT_FALSE(shop->itemByCode("5701234567890"));
}

// Whatever happens to the stock and in whichever order, it is what a plain sum of the movements gives.
TEST(Stock, IsTheSumOfItsMovements) {
    for (unsigned seed = 1; seed <= 30; ++seed) {
        SCOPED_TRACE(seed);
        TestShop shop;
        AppStore& s = *shop;
        std::mt19937 random(seed);
        const auto upTo = [&](int most) { return int(random() % unsigned(most + 1)); };

        struct Expected {
            int stock = 0;
            double cost = 0;
        };
        QStringList ids;
        QHash<QString, Expected> expected;
        for (int i = 0; i < 4; ++i) {
            ids << s.upsertItem({.name = QString::number(i), .cost = 10, .minStock = 3})->id;
            expected[ids.last()] = {0, 10};
        }
        const auto priceIn = [](const QList<LineItem>& lines, const QString& id) {
            double price = 0;
            for (const LineItem& line : lines)
                if (line.itemId == id) price = line.unitPrice;
            return price;
        };
        const auto bring = [&](const QList<LineItem>& lines, int sign, double worth,
                               const QList<LineItem>& before = {}) {
            for (const LineItem& line : lines) {
                const double price = priceIn(lines, *line.itemId);
                expected[*line.itemId].stock += sign * int(line.qty);
                if (sign > 0 && price != priceIn(before, *line.itemId))
                    expected[*line.itemId].cost = roundToCents(price * worth);
            }
        };
        const auto someLines = [&] {
            QList<LineItem> lines;
            for (int i = upTo(2); i >= 0; --i)
                lines.append({.description = "Part",
                              .qty = double(1 + upTo(4)),
                              .unitPrice = 1.0 + upTo(99),
                              .itemId = ids[upTo(3)]});
            return lines;
        };
        for (int step = 0; step < 200; ++step) {
            const Ref<Purchase> old =
                s.purchases.empty() ? nullptr : s.purchases[size_t(upTo(int(s.purchases.size()) - 1))];
            const Ref<PurchaseOrder> order =
                s.orders.empty() ? nullptr : s.orders[size_t(upTo(int(s.orders.size()) - 1))];
            switch (upTo(6)) {
            case 0: {
                const Purchase bought{.lines = someLines(), .currency = "EUR", .rate = 7.5};
                s.savePurchase(bought);
                bring(bought.lines, 1, 7.5);
                break;
            }
            case 1: {
                if (!old) break;
                Purchase edited = *old;
                if (upTo(2)) edited.lines = someLines();
                s.savePurchase(edited, upTo(1) ? old : nullptr);
                bring(old->lines, -1, 0);
                bring(edited.lines, 1, edited.rate, old->lines);
                break;
            }
            case 2:
                if (!old) break;
                s.deletePurchase(old);
                s.deletePurchase(old);
                bring(old->lines, -1, 0);
                break;
            case 3: {
                const auto sold = someLines();
                s.createSale(sold, "Card");
                bring(sold, -1, 0);
                break;
            }
            case 4: {
                const QString id = ids[upTo(3)];
                expected[id].stock = upTo(20);
                s.applyStocktake({{s.item(id), expected[id].stock}});
                break;
            }
            case 5: s.draftOrdersForLowStock(); break;
            case 6: {
                if (!order) break;
                QMap<int, int> came;
                for (int i = 0; i < order->lines.size(); ++i)
                    came[i] = upTo(std::max(0, order->lines[i].qty - order->lines[i].received));
                if (const auto booked = s.receiveOrder(order, came, {})) bring(booked->lines, 1, 1);
                break;
            }
            }
            if (upTo(3) == 0) shop.replaceRecords();
            for (const QString& id : ids) {
                ASSERT_EQ(s.item(id)->stock, expected[id].stock) << "after step " << step;
                ASSERT_EQ(s.item(id)->cost, expected[id].cost) << "after step " << step;
            }
        }
    }
}

} // namespace
