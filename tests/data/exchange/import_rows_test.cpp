#include "data/exchange/import_rows.h"
#include "data/exchange/read_table.h"
#include "data/exchange/spreadsheets.h"
#include "models/format.h"
#include "support/shop.h"

#include <gtest/gtest.h>

static ImportResult customersIn(const QString& csv, const Records<Customer>& known = {}) {
    const Table table = parseCsv(csv);
    const bool header = looksLikeHeader(table.rows);
    return buildCustomers(table, initialMapping(table.rows, header), known, header);
}

static StockImport stockIn(const Table& table, const Records<PriceItem>& known = {}) {
    const bool header = looksLikeStockHeader(table.rows);
    return stockFromRows(table, initialStockMapping(table.rows, header), known, header);
}

TEST(ImportedCustomers, AreMadeOfTheirColumns) {
    const auto [customers, duplicates, skipped] = customersIn("Firma;Navn;Adresse;By;CVR;Telefon\n"
                                                              "Nord ApS;Mette Holm;Gade 1;Aarhus;;1\n"
                                                              ";Bo;;;123;2\n"
                                                              ";;Gade 2;;;3\n"
                                                              ";Ida;;;;+45 12 34\n"
                                                              ";ida;;;;(45) 1234\n");
    ASSERT_EQ(customers.size(), 3u);
    EXPECT_EQ(duplicates, 1);
    EXPECT_EQ(skipped, 1);
    const Customer &nord = *customers[0], &bo = *customers[1];
    EXPECT_EQ((QStringList{nord.name, nord.contactPerson, nord.address}),
              (QStringList{"Nord ApS", "Mette Holm", "Gade 1, Aarhus"}));
    EXPECT_EQ(nord.kind, CustomerKind::business);
    EXPECT_EQ(bo.kind, CustomerKind::business);
    EXPECT_TRUE(bo.contactPerson.isEmpty());
    EXPECT_EQ(customers[2]->kind, CustomerKind::private_);
    EXPECT_EQ(customersIn("Navn;E-mail\nAnother;IDA@shop.example",
                          {std::make_shared<Customer>(Customer{.name = "Ida", .email = "ida@shop.example"})})
                  .duplicates,
              1);
}

TEST(ImportedStock, IsReadWithItsAmounts) {
    const auto [items, duplicates, skipped] = stockIn(parseCsv("Name;SKU;Price;Cost;In stock;Minimum\n"
                                                               "Screen;S1;1.249,50 kr;100,-;2.5;0\n"
                                                               "name;sku;price;cost;in stock;minimum\n"
                                                               "Other;s1;;;;\n"
                                                               "Screen;S2;;;;\n"
                                                               ";S3;;;;\n"));
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(duplicates, 1);
    EXPECT_EQ(skipped, 1);
    const PriceItem& screen = *items[0];
    EXPECT_EQ(std::tuple(screen.price, screen.cost, screen.stock, screen.minStock),
              std::tuple(1249.5, 100, 3, 0));
    EXPECT_EQ(std::tuple(items[1]->trackStock, items[1]->stock, items[1]->minStock), std::tuple(true, 0, 1));

    const auto known = std::make_shared<PriceItem>(PriceItem{.name = "Screen"});
    EXPECT_EQ(stockIn(parseCsv("Name;SKU\nscreen;S9"), {known}).duplicates, 1);

    // A spreadsheet's number 1.234 isn't a thousand, and stays as it is in a part number.
    Table sheet{{{"SKU", "Name", "Price"}, {"1.234", "Wire", "1.234"}}, {{1, 0}, {1, 2}}};
    const auto wire = stockIn(sheet).items.at(0);
    EXPECT_EQ(std::pair(wire->sku, wire->price), std::pair(QString("1.234"), 1.234));
}

TEST(ImportedAmounts, AreReadInEveryNotation) {
    for (const auto& [text, amount] :
         QList<std::pair<QString, std::optional<double>>>{{"1.234,50 kr", 1234.5},
                                                          {"(12,50)", -12.5},
                                                          {"12.50-", -12.5},
                                                          {"100,-", 100},
                                                          {"− 5", -5},
                                                          {"USD 5", 5},
                                                          {"1 234’5", 12345},
                                                          {"none", {}}})
        EXPECT_EQ(parseAmount(text), amount) << qPrintable(text);
}

static auto valuesOf(const Ref<Customer>& c) {
    return std::tuple(c->kind, c->name, c->contactPerson, c->registrationNo, c->email, c->phone, c->address,
                      c->notes);
}
static auto valuesOf(const Ref<PriceItem>& i) {
    return std::tuple(i->kind, i->name, i->sku, i->barcode, i->price, i->cost, i->stocked(), i->stock,
                      i->minStock, i->supplier, std::pair(i->location, i->notes));
}
template <class T> static auto valuesOf(const Records<T>& records) {
    QList<decltype(valuesOf(records[0]))> values;
    for (const auto& record : records) values << valuesOf(record);
    return values;
}

TEST(OwnLists, ComeBackAsTheyWereAndOnlyOnce) {
    TestShop shop;
    shop->addCustomers(
        {std::make_shared<Customer>(Customer{.name = "=Anna;", .phone = "+45 1", .notes = "a\n\"b\""}),
         std::make_shared<Customer>(
             Customer{.kind = CustomerKind::business, .name = "Nord", .contactPerson = "Bo"}),
         std::make_shared<Customer>(Customer{.name = "Same"}),
         std::make_shared<Customer>(Customer{.name = "Same"}),
         std::make_shared<Customer>(Customer{.name = "Zoe", .registrationNo = "7"})});
    shop->addPriceItems(
        {std::make_shared<PriceItem>(PriceItem{.kind = ItemKind::service, .name = "Labour", .price = 695}),
         std::make_shared<PriceItem>(PriceItem{.name = "Glue", .trackStock = false}),
         std::make_shared<PriceItem>(PriceItem{.name = "Screen",
                                               .sku = "S-1",
                                               .barcode = "0012",
                                               .location = "A1",
                                               .price = 1249.5,
                                               .cost = 80,
                                               .stock = 1200,
                                               .minStock = 3})});
    const ShopData known = shopForSpreadsheets(*shop);
    for (const Language& language : appLanguages()) {
        SCOPED_TRACE(language.code);
        L10n::ensure(language.code);
        L10n::inLanguage(language.code, [&] {
            const OrderedMap<QString> files = buildSpreadsheets(known);

            const Table people = readTable("customers.csv", files.value(u"customers.csv").toUtf8());
            const Table items = readTable("price-list.csv", files.value(u"price-list.csv").toUtf8());
            const auto again = [&](const Records<Customer>& existing) {
                return buildCustomers(people, initialMapping(people.rows, true), existing, true);
            };
            EXPECT_EQ(valuesOf(again({}).customers), valuesOf(known.customers));
            EXPECT_EQ(valuesOf(stockIn(items).items), valuesOf(known.items));
            EXPECT_TRUE(again(known.customers).customers.empty());
            EXPECT_TRUE(stockIn(items, known.items).items.empty());
        });
    }
}
