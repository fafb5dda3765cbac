#include "data/exchange/spreadsheets.h"
#include "support/shop.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

TEST(Spreadsheets, TellTheShopsBusiness) {
    TestShop shop;
    const Ref<Customer> anna = shop.addCustomer("Anna");
    const Ref<Device> phone = shop.addDevice(anna, DeviceType::phone);
    const Ref<Job> job = shop->createJob(anna->id, phone->id, "Broken");
    shop->addLine(job, {.description = "Screen", .qty = 1, .unitPrice = 1000});
    shop->addPayment(job, {.amount = 400, .method = "Card"});
    const Ref<Sale> sale =
        shop->createSale({{.description = "Cable", .qty = 2, .unitPrice = 50, .unitCost = 10},
                          {.description = "Case", .qty = 1, .unitPrice = 25}},
                         "Card", {.customerId = anna->id});
    CreditRequest request;
    request.lines = {{1, 1}};
    request.reason = "Broken";
    request.settlement = Settlement::refund;
    shop->creditSale(sale, request);
    const Ref<Sale> undone = shop->createSale({{.description = "Glue", .qty = 1.5, .unitPrice = 10}}, "Card");
    shop.change(undone).voidedAt = shop.now;

    const QTemporaryDir folder;
    const QStringList paths = writeSpreadsheets(shopForSpreadsheets(*shop), folder.path());
    ASSERT_EQ(paths.size(), 9);
    EXPECT_EQ(paths[0], folder.path() + "/Export 2026-03-05 1000/customers.csv");
    const auto lines = [&](int file) {
        QFile csv(paths[file]);
        EXPECT_TRUE(csv.open(QIODevice::ReadOnly));
        return QString::fromUtf8(csv.readAll()).split("\r\n", Qt::SkipEmptyParts).sliced(1);
    };
    EXPECT_EQ(lines(0), QStringList{"Anna;Private;;;;;;;2026-03-05;1"});
    EXPECT_TRUE(lines(2).value(0).endsWith("800,00;200,00;1000,00;25,0;400,00;600,00;Part paid;;;;DKK"))
        << qPrintable(lines(2).value(0));
    EXPECT_EQ(lines(3).size(), 1);
    const QStringList sales = lines(4);
    ASSERT_EQ(sales.size(), 4);
    EXPECT_TRUE(
        sales[0].contains(";Sale;2 × Cable, Case;100,00;25,00;125,00;0,00;125,00;25,0;Card;Anna;;DKK"));
    EXPECT_TRUE(sales[1].contains(";Credit note;Case;-20,00;-5,00;-25,00;0,00;-25,00;25,0;"));
    EXPECT_TRUE(sales[3].contains(";Refund;1,50 × Glue;-12,00;-3,00;-15,00;0,00;-15,00;"));
    EXPECT_EQ(lines(5).size(), 1);
    EXPECT_TRUE(lines(6).value(0).endsWith(";Cable;2;80,00;20,00;;DKK"));
    EXPECT_TRUE(lines(6).value(2).endsWith(";Glue;0;0,00;0,00;Refunded;DKK"));
}
