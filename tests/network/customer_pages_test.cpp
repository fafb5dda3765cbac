#include "network/customer_pages.h"

#include "data/full_disk.h"
#include "models/format.h"
#include "network/counter_screen.h"
#include "network/json.h"
#include "support/shop.h"
#include "support/wait.h"

#include <QUrl>
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

class CustomerPages : public testing::Test {
protected:
    CustomerPages() {
        shop->settings.businessName = "Bits & <b>Bolts</b>";
        shop->settings.displayToken = token;
        shop->settings.intakeTerms = QStringList{"I have a backup.", " "};
    }
    ~CustomerPages() override {
        counterScreen = [] { return std::nullopt; };
    }

    HttpAnswer ask(const QByteArray& path, const QByteArray& method = "GET", const QByteArray& body = {}) {
        return finished(customerPage(*shop, {.method = method, .path = path, .body = body}));
    }
    std::string json(const char* name) {
        return jsonText(readJson(ask("/d/" + token + '/' + name).body.toStdString()));
    }
    using Fields = QList<std::pair<QByteArray, QString>>;
    std::string send(const Fields& fields) {
        QByteArray body;
        for (const auto& [name, value] : fields)
            body += name + '=' + QUrl::toPercentEncoding(value, " ").replace(' ', '+') + '&';
        return ask("/d/" + token + "/checkin", "POST", body).body.toStdString();
    }

    TestShop shop;
    const QByteArray token = "abcdefgh23456789";
};

} // namespace

TEST_F(CustomerPages, NobodyFindsThemWithoutTheToken) {
    for (const char* page : {"board", "board.json", "screen", "screen.json", "checkin"}) {
        const HttpAnswer answer = ask("/d/" + token + '/' + page);
        EXPECT_EQ(answer.status, 200) << page;
        EXPECT_EQ(answer.headers["Cache-Control"], "no-store");
    }
    for (const QByteArray& path : {"/d/" + token + "x/board", "/d/" + token.chopped(1) + "/board",
                                   "/d/" + token.chopped(1) + "x/board", "/d/" + token + "/board/",
                                   "/d/" + token, "/d/" + token + "/other", QByteArray("/d//board")})
        EXPECT_EQ(ask(path).status, 404) << path.toStdString();
    shop->settings.displayToken.chop(1);
    EXPECT_EQ(ask("/d/" + token.chopped(1) + "/board").status, 404);
}

TEST_F(CustomerPages, ScreensShowNumbersAndTheSaleOnly) {
    EXPECT_EQ(json("board.json"), R"({"shop":"Bits & <b>Bolts</b>","ready":[]})");
    EXPECT_EQ(json("screen.json"), R"({"shop":"Bits & <b>Bolts</b>","lines":[],"total":""})");
    const auto ida = shop.addCustomer("Ida");
    const auto job = shop->createJob(ida->id, {}, "Broken");
    shop->createJob(ida->id, {}, "Not ready");
    shop.change(job).status = JobStatus::ready;
    EXPECT_EQ(readJson(json("board.json"))["ready"], Json{job->number.toStdString()});

    counterScreen = [] {
        return CounterScreen{.lines = {{.description = "Cable", .qty = 2, .unitPrice = 9.5},
                                       {.description = "Tape", .qty = 1.5, .unitPrice = 10},
                                       {.description = "Wire", .qty = 0.25, .unitPrice = 10}},
                             .total = 36.5};
    };
    const Json sale = readJson(json("screen.json"));
    EXPECT_EQ(sale["total"], fmtMoney(36.5).toStdString());
    EXPECT_EQ(sale["lines"][0]["amount"], fmtMoney(19).toStdString());
    QStringList quantities;
    for (const Json& line : sale["lines"]) quantities << QString::fromStdString(line["qty"]);
    EXPECT_EQ(quantities.join(' '), "2 1,5 0,25");
}

TEST_F(CustomerPages, AFormIsCheckedAndKeepsWhatWasTyped) {
    const std::string thanks = "Thank you!";
    const Fields good{{"name", "Ida"}, {"email", "i@x"}, {"problem", "Dead"}, {"terms", "yes"}};
    const struct {
        std::string answer;
        Fields other; // than the good form
        DeviceType type = DeviceType::other;
    } cases[] = {
        {"Please write your name.", {{"name", "  "}}},
        {"Please give a phone number or an email.", {{"email", ""}}},
        {"Please tell us what is wrong.", {{"problem", "\r\n"}}},
        {"Please accept the terms.", {{"terms", "no"}}},
        {thanks, {{"type", "laptop"}}, DeviceType::laptop},
        {thanks, {{"type", "Laptop"}}},
        {thanks, {{"name", "<script>alert('1')</script>\"&/"}}},
        {thanks, {{"name", QString(199, 'n') + "😀" + "n"}, {"problem", QString(2500, 'p')}}},
    };
    for (const auto& one : cases) {
        const size_t before = shop->selfCheckIns.size();
        const std::string answer = send(good + one.other);
        EXPECT_THAT(answer, HasSubstr(one.answer));
        EXPECT_EQ(shop->selfCheckIns.size() - before, one.answer == thanks) << one.answer;
        if (one.answer == thanks) EXPECT_EQ(shop->selfCheckIns.back()->type, one.type);
    }
    EXPECT_EQ(shop->selfCheckIns.back()->name, QString(199, 'n'));
    EXPECT_EQ(shop->selfCheckIns.back()->problem.size(), 2000);

    const std::string back =
        send({{"name", "\"><script>alert('1')</script>"}, {"problem", "</textarea><b>"}});
    EXPECT_THAT(back, HasSubstr("value=\"&quot;&gt;&lt;script&gt;alert(&#39;1&#39;)&lt;&#47;script&gt;\""));
    EXPECT_THAT(back, HasSubstr("&lt;&#47;textarea&gt;&lt;b&gt;</textarea>"));
    EXPECT_THAT(back, HasSubstr("<b>Bits &amp; &lt;b&gt;Bolts"));
    EXPECT_THAT(back, HasSubstr("<ul><li>I have a backup.</li></ul>"));

    for (const char* broken :
         {"name=%FF&email=x&problem=x&terms=yes", "name=%G1&email=x&problem=x&terms=yes"})
        EXPECT_THAT(ask("/d/" + token + "/checkin", "POST", broken).body.toStdString(),
                    HasSubstr("Please write your name."));
}

TEST_F(CustomerPages, WhatCannotBeSavedIsSaidAndSentAgainCountsOnce) {
    const Fields form{{"visit", "1"}, {"name", "Ida"}, {"phone", "1"}, {"problem", "Dead"}, {"terms", "yes"}};
    finished(shop->flush());
    {
        const FullDisk disk(100);
        EXPECT_THAT(send(form), testing::AllOf(HasSubstr("could not be saved"), HasSubstr("value=\"Ida\"")));
    }
    for (int taps = 0; taps < 2; ++taps) EXPECT_THAT(send(form), HasSubstr("Thank you!"));
    EXPECT_EQ(shop->selfCheckIns.size(), 1u);
    Fields next = form;
    next[0].second = "2"; // another visit with the same words
    EXPECT_THAT(send(next), HasSubstr("Thank you!"));
    EXPECT_EQ(shop->selfCheckIns.size(), 2u);
}
