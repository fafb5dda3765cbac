#include "data/assistant/shop_assistant.h"
#include "support/servers.h"
#include "support/shop.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <gtest/gtest.h>

TEST(ShopAssistant, KnowsTheShopsFigures) {
    TestShop shop;
    EXPECT_TRUE(
        shopSnapshot(*shop).startsWith("Shop: (no name); country Denmark; currency DKK; tax VAT 25% (prices "
                                       "include tax). Today 2026-03-05.\nCustomers 0,"));
    const auto anna = shop.addCustomer("Anna");
    const auto phone = shop.addDevice(anna, DeviceType::phone);
    shop.change(phone).model = "iPhone 13";
    for (int i = 0; i < 100; ++i) {
        const auto job = shop->createJob(anna->id, i ? phone->id : "gone", "Broken");
        shop.change(job).createdAt = shop.now - std::chrono::hours((i + 1) * 24);
    }
    const auto sold = shop->createJob(anna->id, phone->id, "Broken", "Bo");
    shop->addLine(sold, {.description = "Screen", .qty = 1, .unitPrice = 1250, .unitCost = 400});
    shop->setStatus(sold, JobStatus::ready);
    shop->issueInvoice(sold);
    shop.addPart("Battery 13", 100, 1);
    shop.now = shop.now.plusDays(20);

    const QString text = shopSnapshot(*shop);
    for (const char* line :
         {"\n2026-03 | 1000.00 | 1250.00 | 250.00 | 0.00 | 0.00 | 0.00 | 5 | 0 | 1 | 0\n",
          "\nOPEN JOBS (101)\n", "\nUNPAID INVOICES (1, total 1250.00)\n",
          " | Anna | 2026-03-05 | 2026-03-19 | 1250.00 | 1250.00 | yes\n", " | iPhone 13 (phone) | Anna | ",
          "\nLOW STOCK: Battery 13 (1, warn at 1)\n", "\nStock value at cost: 0.00.\n"})
        EXPECT_TRUE(text.contains(line)) << line;
    const QStringList jobs = text.section("OPEN JOBS", 1).section("\n\n", 0, 0).split('\n');
    EXPECT_EQ(jobs.size(), 2 + 80);
    EXPECT_TRUE(jobs[2].contains(" | 120 | ")) << "the oldest first";
}

TEST(ShopAssistant, AnswersInTheLightOfEarlierQuestions) {
    TestShop shop;
    store = &*shop;
    shop->settings.aiKey = "k";
    TestWebServer server([](const auto&) {
        return TestWebServer::Answer{200, R"({"content":[{"type":"text","text":"Seven."}]})"};
    });
    EXPECT_EQ(finished(askShop("And March?", {{"How many in May?", "Five."}})), "Seven.");
    const QJsonObject sent = QJsonDocument::fromJson(server.requests[0].body).object();
    EXPECT_TRUE(sent["system"].toString().contains("used by the shop. Answer"));
    EXPECT_TRUE(sent["system"].toString().contains("Answer in Danish, briefly"));
    QStringList said;
    for (const QJsonValue message : sent["messages"].toArray())
        said << message["role"].toString() + ": " + message["content"].toString();
    EXPECT_EQ(said, QStringList({"user: How many in May?", "assistant: Five.", "user: And March?"}));
    store = nullptr;
}
