#include "data/assistant/receipts.h"
#include "models/price_item.h"
#include "support/servers.h"
#include "support/wait.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <gtest/gtest.h>

static QString errorOf(Task<QString> request) {
    try {
        return "no error: " + finished(std::move(request));
    } catch (const AiException& error) {
        return error.message;
    }
}

TEST(AiRequests, ReturnTheTextsOfTheAnswer) {
    TestWebServer server([](const auto&) {
        return TestWebServer::Answer{
            200,
            R"({"content":[{"type":"text","text":" One"},{"type":"tool"},{"type":"text","text":"to "}]})"};
    });
    const AiRequest request{
        .maxTokens = 7, .system = "Sy", .messages = {{.text = "Hi"}}, .key = " k ", .model = "m"};
    EXPECT_EQ(finished(aiRequest(request)), "One\nto");
    EXPECT_EQ(server.requests[0].line, "POST /v1/messages HTTP/1.1");
    EXPECT_EQ(server.requests[0].headers["x-api-key"], "k");
    EXPECT_EQ(server.requests[0].body,
              R"({"model":"m","max_tokens":7,"system":"Sy","messages":[{"role":"user","content":"Hi"}]})");
}

TEST(AiRequests, TellWhyTheyFailed) {
    TestWebServer::Answer answer;
    TestWebServer server([&](const auto&) { return answer; });
    struct Case {
        int status;
        QByteArray body;
        const char* told;
    };
    const QByteArray longAnswer = R"({"content":[{"type":"text","text":")" + QByteArray(1 << 20, 'a') +
                                  R"("}]})"; // nobody could read it
    for (const Case& c : {Case{200, "{}", "The AI service sent an answer the app could not read."},
                          Case{200, "<html>", "The AI service sent an answer the app could not read."},
                          Case{200, longAnswer, "The AI service sent an answer the app could not read."},
                          Case{403, "", "The AI key was not accepted. Check it in Settings."},
                          Case{529, "", "The AI service is busy. Try again in a moment."},
                          Case{500, R"({"error":{"message":"Oh no"}})", "The AI request failed (500): Oh no"},
                          Case{500, "[]", "The AI request failed (500)."}}) {
        answer = {c.status, c.body};
        EXPECT_EQ(errorOf(testAiKey("k", "m")), c.told);
    }
    EXPECT_EQ(errorOf(testAiKey("  ", "m")), "Add an AI key in Settings first.");
    EXPECT_EQ(server.requests.size(), 7);
    server.close();
    EXPECT_EQ(errorOf(testAiKey("k", "m")), "No internet connection.");
}

TEST(Receipts, AreReadFromAPicture) {
    TestWebServer server([](const auto&) {
        return TestWebServer::Answer{
            200, R"({"content":[{"type":"text","text":"Sure: {\"supplier\":\"Parts\"}"}]})"};
    });
    AppSettings settings;
    settings.aiKey = "k";
    EXPECT_EQ(finished(readReceipt(settings, {"\xff\x00", "image/png"})).supplier, "Parts");
    const auto sent = QJsonDocument::fromJson(server.requests[0].body)["messages"][0]["content"];
    EXPECT_EQ(sent[0]["type"], "image");
    EXPECT_EQ(sent[0]["source"]["media_type"], "image/png");
    EXPECT_TRUE(sent[1]["text"].toString().contains("\"one of: stock, tools, premises, shipping, software, "
                                                    "marketing, office, vehicle, other\", \"lines\""));
}

TEST(Receipts, AreUnderstoodHoweverTheyAreWritten) {
    const auto scan =
        parseReceiptJson(R"(Here: ```{"supplier": " Parts ", "reference": 12, "date": "2026-03-04",
        "currency": "eur", "total": "1.234,50", "tax_amount": 246.9, "tax_rate": 125, "amounts_include_tax": "yes",
        "category": "tools", "lines": [{"description": "Screen", "qty": 0, "unit_price": "EUR 10"},
        {"description": "No price"}, {"description": " ", "unit_price": 1}, 7]}```)");
    ASSERT_TRUE(scan);
    EXPECT_EQ(scan->supplier, "Parts");
    EXPECT_EQ(scan->reference, "12");
    EXPECT_EQ(scan->date, Time::local(2026, 3, 4));
    EXPECT_EQ(scan->currency, "EUR");
    EXPECT_EQ(scan->total, 1234.5);
    EXPECT_EQ(scan->effectiveTaxRate(), 25);
    EXPECT_EQ(scan->amountsIncludeTax, std::nullopt);
    EXPECT_EQ(scan->category, ExpenseCategory::tools);
    ASSERT_EQ(scan->lines.size(), 1);
    EXPECT_EQ(scan->lines[0].qty, 1);
    EXPECT_EQ(scan->lines[0].unitPrice, 10);

    for (const char* unreadable : {"Sorry", "}{", "{} and {}", "{\"a\":}"})
        EXPECT_FALSE(parseReceiptJson(unreadable)) << unreadable;
    const auto odd =
        parseReceiptJson(R"({"total": "1,234,567", "currency": "EURO", "category": "Stock", "lines": 1})");
    EXPECT_TRUE(!odd->total && odd->currency.isEmpty() && !odd->category && odd->lines.isEmpty());
}

TEST(Receipts, KeepLinesThatComeToTheTotal) {
    ReceiptScan scan{.total = 100, .lines = {{.qty = 1, .unitPrice = 101}}};
    EXPECT_EQ(scan.totalInPlaceOfLines(true, 25), std::nullopt);
    EXPECT_EQ(scan.totalInPlaceOfLines(false, 25), 100);
    scan.total = 98;
    EXPECT_EQ(scan.totalInPlaceOfLines(true, 25), 98);
    scan.lines.clear();
    scan.total = 0;
    EXPECT_EQ(scan.totalInPlaceOfLines(true, 25), std::nullopt);
}

TEST(Receipts, LinkLinesToParts) {
    const auto item = [](PriceItem item) { return std::make_shared<const PriceItem>(std::move(item)); };
    const Records<PriceItem> list{item({.kind = ItemKind::service, .name = "Battery"}),
                                  item({.name = "Battery", .sku = "B1"}),
                                  item({.name = "Screen", .sku = " sc-13 "})};
    EXPECT_EQ(partNamed(" battery ", list), list[1]);
    EXPECT_EQ(partNamed("Display SC-13 black", list), list[2]);
    EXPECT_EQ(partNamed("Box of B1", list), nullptr);
}
