#include "data/messages/email.h"
#include "support/servers.h"
#include "support/wait.h"

#include <gtest/gtest.h>

class Email : public testing::Test {
protected:
    Email() {
        settings.smtpHost = " mail.example ";
        settings.smtpUser = "shop@mail.example";
        settings.smtpPassword = "sécret ";
        server.saysGoodbye = false; // nobody waits for that
    }
    // What the person reads when it fails; empty when the message went out.
    QString send(const QString& to = "ø@køb.example", QList<MailAttachment> files = {}) {
        try {
            finished(sendShopEmail(settings, "Hej Åse,\n.\n수리 완료", subject, to, files));
        } catch (const EmailException& error) {
            return error.message;
        }
        return {};
    }

    TestMailServer server;
    AppSettings settings;
    QString subject = "Clé prête · QM-1 · 이것은 아주 긴 제목이라서 여러 줄로 나뉘어야 합니다";
};

// The words of a header, decoded.
static QString header(const QByteArray& message, const QByteArray& name) {
    const qsizetype from = message.indexOf("\r\n" + name + ": ") + name.size() + 4;
    qsizetype to = message.indexOf("\r\n", from);
    while (message.mid(to + 2, 1) == " ") to = message.indexOf("\r\n", to + 2);
    QString text;
    for (const QByteArray& word : message.mid(from, to - from).simplified().split(' ')) {
        EXPECT_LE(word.size(), 75);
        const bool encoded = word.startsWith("=?UTF-8?B?");
        text +=
            encoded ? QString::fromUtf8(QByteArray::fromBase64(word.mid(10, word.size() - 12))) : ' ' + word;
    }
    return text;
}

TEST_F(Email, CarriesTextsOfAnyScript) {
    settings.businessName = "Søren \"Fix\", Ltd.\r\nBcc: all@mail.example";
    ASSERT_EQ(send("anna@køb.example"), "");
    ASSERT_EQ(server.messages.size(), 1);
    const auto& message = server.messages[0];
    EXPECT_EQ(message.login, QByteArray("\0shop@mail.example\0sécret ", 27));
    EXPECT_EQ(message.from, "<shop@mail.example>");
    EXPECT_EQ(message.to, "<anna@xn--kb-lka.example>");
    EXPECT_EQ(header(message.text, "Subject"), subject);
    EXPECT_EQ(header(message.text, "From"), "Søren \"Fix\", Ltd. Bcc: all@mail.example <shop@mail.example>");
    const QByteArray text = message.text.mid(message.text.indexOf("\r\n\r\n"));
    EXPECT_EQ(QByteArray::fromBase64(text), "Hej Åse,\r\n.\r\n수리 완료");
    EXPECT_FALSE(message.text.contains("multipart"));
}

TEST_F(Email, AttachesDocuments) {
    settings.smtpFrom = " desk@mail.example ";
    const QByteArray pdf(200'000, '\x7f');
    ASSERT_EQ(send("anna@mail.example", {{"Angebot Ü \"1\".pdf", pdf, "application/pdf"}}), "");
    const QByteArray text = server.messages[0].text;
    EXPECT_EQ(server.messages[0].from, "<desk@mail.example>");
    EXPECT_TRUE(text.contains("filename*0*=UTF-8''Angebot%20%C3%9C%20%221%22.pdf"));
    const qsizetype part = text.indexOf("application/pdf");
    const QByteArray content = text.mid(text.indexOf("\r\n\r\n", part));
    EXPECT_EQ(QByteArray::fromBase64(content.left(content.indexOf("\r\n--"))), pdf);
}

TEST_F(Email, GivesNoPasswordWithoutEncryption) {
    server.encrypts = false;
    EXPECT_TRUE(send("anna@mail.example").startsWith("The mail server does not offer a secure connection"));
    EXPECT_TRUE(server.messages.isEmpty());
    EXPECT_FALSE(server.heard.join().contains("AUTH") || server.heard.join().contains("MAIL"));

    // Nor to somebody else who answers.
    server.encrypts = true;
    settings.smtpHost = "other.example";
    EXPECT_TRUE(send("anna@mail.example").startsWith("The mail server does not offer a secure connection"));
    EXPECT_FALSE(server.heard.join().contains("AUTH"));
}

TEST_F(Email, TellsWhyItFailed) {
    for (const char* address :
         {"", "anna", "anna@mail.example\r\nRCPT TO:<bo@mail.example>", "a@b.example, c@d.example"})
        EXPECT_TRUE(send(address).startsWith("The mail server refused the message")) << address;
    EXPECT_TRUE(server.heard.isEmpty());

    server.toRecipient = "550 No such person";
    EXPECT_EQ(send("anna@mail.example"), "The mail server refused the message: 550 No such person");
    server.toRecipient = "250 OK";
    server.toMessage = "554 Looks like spam";
    EXPECT_EQ(send("anna@mail.example"), "The mail server refused the message: 554 Looks like spam");
    server.knowsLogin = false;
    EXPECT_TRUE(send("anna@mail.example").startsWith("The mail server did not accept the user name"));
    server.close();
    EXPECT_TRUE(send("anna@mail.example").startsWith("Could not reach the mail server"));
    settings.smtpPassword.clear();
    EXPECT_EQ(send("anna@mail.example"), "Set up email sending in Settings first.");
}
