#include "data/edit.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/settings/settings_page.h"

class MessageSettingsTest : public ScreenTest {
protected:
    MessageSettingsTest() { settingsWanted.set(SettingsTopic::documents); }
};

TEST_F(MessageSettingsTest, aMessageIsTheShopsOwnUntilItIsReset) {
    User& user = open(view<SettingsPage>());
    user.click("message-ready");
    const QString standard = user.valueOf("words");
    user.fill("words", "Come and get it ");
    EXPECT_EQ(shop->settings.messageTemplates.value(u"ready"), "Come and get it ");
    user.click("Reset to default");
    user.waitToSee("Your own text for \"Ready to collect\" is replaced by the standard one.");
    shop->settings.messageTemplates["ready"] = "Changed elsewhere"; // while the question stands
    user.click("Reset to default");                                 // in the question
    user.waitToSee("This was changed on another computer meanwhile.");
    shop->changed();
    user.click("Reset to default");
    user.click("Reset to default"); // in the question
    user.waitFor([&] { return shop->settings.messageTemplates.isEmpty(); });
    EXPECT_EQ(user.valueOf("words"), standard);
}

TEST_F(MessageSettingsTest, checkInTermsAreEditedWhereTheyStillStand) {
    shop->settings.intakeTerms = {"One", "Two"};
    User& user = open(view<SettingsPage>());
    user.click("Two");
    user.waitToSee("Edit check-in term");
    shop->settings.intakeTerms = {"Two"};
    user.fill("The customer accepts…", "Three");
    user.click("Save");
    user.waitToSee("This was changed on another computer meanwhile.");
    EXPECT_EQ(shop->settings.intakeTerms, QStringList("Two"));
    shop->settings.intakeTerms.clear();
    shop->changed();
    user.click("Use the standard terms");
    EXPECT_EQ(shop->settings.intakeTerms.size(), 4);
}

TEST_F(MessageSettingsTest, aTestMailTellsWhyItFailed) {
    User& user = open(view<SettingsPage>());
    user.fill("Mail server (SMTP)", "mail.example");
    user.fill("Port", "abc");
    EXPECT_EQ(shop->settings.smtpPort, 587);
    user.fill("User name", "anna@example.com");
    user.fill("Password or app password", " secret ");
    EXPECT_EQ(shop->settings.smtpPassword, " secret ");
    {
        TestMailServer server;
        server.toMessage = "550 Mailbox is full"; // what the server says is handed on
        user.click("Send a test email");
        user.waitToSee("The mail server refused the message: 550 Mailbox is full");
        server.toMessage = "250 OK";
        user.click("Send a test email");
        user.waitToSee("Test email sent to anna@example.com.");
    }
    user.fill("User name", "bo@example.com");
    EXPECT_FALSE(user.sees("Test email sent"));
}

TEST_F(MessageSettingsTest, aTestSmsNeedsAnAccountAndTheShopsPhone) {
    User& user = open(view<SettingsPage>());
    EXPECT_FALSE(user.find("API token"));
    user.click("SMS provider");
    user.click("GatewayAPI");
    user.fill("API token", " key ");
    EXPECT_EQ(shop->settings.smsKey, "key");
    edit([](AppStore& shop) { shop.settings.phone = "+4512345678"; });
    settle();
    TestWebServer server([](const TestWebServer::Request&) { return TestWebServer::Answer{.status = 401}; });
    user.click("Send a test SMS to the shop phone");
    user.waitToSee("The SMS provider did not accept the key.");
    user.click("Quote to approve");
}

TEST_F(MessageSettingsTest, checkingTheAssistantsKeyTellsWhyItFailed) {
    settingsWanted.set(SettingsTopic::advanced);
    User& user = open(view<SettingsPage>());
    TestWebServer server([](const TestWebServer::Request& request) {
        const bool right = request.headers["x-api-key"] == "right";
        return right ? TestWebServer::Answer{200, R"({"content":[{"type":"text","text":"OK"}]})"}
                     : TestWebServer::Answer{.status = 401};
    });
    user.fill("API key", "wrong");
    user.click("Check key");
    user.waitToSee("The AI key was not accepted.");
    user.fill("API key", " right ");
    EXPECT_FALSE(user.sees("The AI key was not accepted."));
    user.click("Check key");
    user.waitToSee("The key works.");
    EXPECT_TRUE(server.requests.last().body.contains(shop->settings.aiModel.toUtf8()));
}
