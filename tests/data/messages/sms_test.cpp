#include "data/messages/sms.h"
#include "support/servers.h"
#include "support/wait.h"

#include <gtest/gtest.h>

class Sms : public testing::Test {
protected:
    Sms() {
        settings.smsProvider = "gatewayapi";
        settings.smsKey = " key ";
        settings.countryCode = "DK";
    }
    QString send(const QString& phone = "12 34 56 78") {
        try {
            finished(sendSms(settings, phone, "Klar, Åse & 민준! 1+1"));
        } catch (const SmsException& error) {
            return error.message;
        }
        return {};
    }

    TestWebServer::Answer answer;
    TestWebServer server{[this](const auto&) { return answer; }};
    AppSettings settings;
};

TEST_F(Sms, GoesOutThroughEitherGateway) {
    settings.smsSender = " Fixit ";
    ASSERT_EQ(send(), "");
    settings.smsProvider = "gatewayapi-eu";
    settings.smsSender = "";
    ASSERT_EQ(send("0045 12345678"), "");
    settings.smsProvider = "twilio";
    settings.smsAccount = "AC/1";
    ASSERT_EQ(send(), "");

    const auto& [first, second, third] = std::tie(server.requests[0], server.requests[1], server.requests[2]);
    EXPECT_EQ(first.line, "POST /rest/mtsms HTTP/1.1");
    EXPECT_EQ(first.headers["host"], "gatewayapi.com");
    EXPECT_EQ(first.headers["authorization"], "Token key");
    EXPECT_EQ(first.body,
              R"({"sender":"Fixit","message":"Klar, Åse & 민준! 1+1","recipients":[{"msisdn":4512345678}]})");
    EXPECT_EQ(second.headers["host"], "gatewayapi.eu");
    EXPECT_EQ(second.body, R"({"message":"Klar, Åse & 민준! 1+1","recipients":[{"msisdn":4512345678}]})");
    EXPECT_EQ(third.line, "POST /2010-04-01/Accounts/AC%2F1/Messages.json HTTP/1.1");
    EXPECT_EQ(third.headers["authorization"], "Basic " + QByteArray("AC/1:key").toBase64());
    EXPECT_EQ(third.body, "To=%2B4512345678&From=&Body=Klar%2C+%C3%85se+%26+%EB%AF%BC%EC%A4%80%21+1%2B1");
}

TEST_F(Sms, TellsWhyItFailed) {
    const QString refused = "The SMS provider refused the message: ";
    answer = {422, R"({"message":"Insufficient credit"})"};
    EXPECT_EQ(send(), refused + "Insufficient credit");
    answer = {500, "<html>"};
    EXPECT_EQ(send(), refused + "500");
    answer = {401};
    EXPECT_EQ(send(), "The SMS provider did not accept the key. Check it in Settings.");
    server.close();
    EXPECT_EQ(send(), "Could not reach the SMS provider. Check the internet connection.");
    EXPECT_EQ(send("ask him"), "The customer has no usable phone number.");
    settings.smsProvider = "twilio";
    EXPECT_EQ(send(), "Set up an SMS provider in Settings first.");
    EXPECT_FALSE(sendsAutomatically(settings, MessageKind::ready));
    settings.smsProvider = "gatewayapi";
    EXPECT_TRUE(sendsAutomatically(settings, MessageKind::ready));
    EXPECT_FALSE(sendsAutomatically(settings, MessageKind::quote));
}
