#include "support/everyone.h"
#include "support/screen_test.h"
#include "support/servers.h"
#include "ui/documents/reports.h"
#include "ui/frame/root.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"
#include "ui/messages/composer.h"
#include "ui/messages/tell_customer.h"
#include "ui/shop/open.h"

#include <QClipboard>
#include <QDesktopServices>
#include <QGuiApplication>

namespace {

// The other programs of this computer.
class OtherApps : public QObject {
    Q_OBJECT
public:
    OtherApps() {
        for (const char* scheme : {"sms", "mailto"}) QDesktopServices::setUrlHandler(scheme, this, "open");
    }
    ~OtherApps() override {
        for (const char* scheme : {"sms", "mailto"}) QDesktopServices::unsetUrlHandler(scheme);
    }
    Q_INVOKABLE void open(const QUrl& url) { opened = url; }
    QUrl opened;
};

class Messages : public ScreenTest {
protected:
    Messages() {
        Customer& mette = shop.change(customer);
        mette.phone = "+45 12 34 56 78";
        mette.email = "mette@mail.example";
        shop->settings.businessName = "Havnens Værksted";
        open(text("Job"));
    }
    ~Messages() override { otherReports = nullptr; }

    void useMailServer() {
        shop->settings.smtpHost = "mail.example";
        shop->settings.smtpUser = "shop@mail.example";
        shop->settings.smtpPassword = "secret";
    }
    void useGateway() {
        shop->settings.smsProvider = "gatewayapi";
        shop->settings.smsKey = "key";
    }
    void write(MessageKind kind) {
        startFlow(showComposer(job->id, kind));
        user->waitToSee("Message Mette Holm");
    }
    QString lastNote() const {
        const auto& notes = shop->job(job->id)->notes;
        return notes.isEmpty() ? QString() : notes.last().text;
    }

    const Ref<Customer> customer = shop.addCustomer("Mette Holm");
    const Ref<Job> job =
        shop->createJob(customer->id, shop.addDevice(customer, DeviceType::phone)->id, "Broken screen");
    TestWebServer::Answer answer;
    std::function<void()> whenAsked = [] {};
    TestWebServer gateway{[this](const auto&) {
        whenAsked();
        return answer;
    }};
    TestMailServer mail;
};

} // namespace

TEST_F(Messages, AKindBringsItsTextButNeverThrowsAwayWhatWasWritten) {
    write(MessageKind::ready);
    expectEveryoneCanUse(*window);
    EXPECT_TRUE(user->valueOf("Message").startsWith("Hi Mette, good news"));
    user->click("Repair delayed");
    EXPECT_TRUE(user->valueOf("Message").contains("a little longer"));
    user->fill("Message", "My own words");
    user->click("Device received");
    user->waitToSee("Replace your message?");
    user->press(Qt::Key_Escape);
    user->waitUntilGone("Replace your message?");
    EXPECT_EQ(user->valueOf("Message"), "My own words");
    user->click("Device received");
    user->click("Replace");
    user->waitUntilGone("Replace your message?");
    EXPECT_TRUE(user->valueOf("Message").contains("we have received"));
}

TEST_F(Messages, AnEmailCarriesThePaperAndIsNoted) {
    useMailServer();
    ReportService service(*shop, systemPrintService());
    otherReports = &service;
    write(MessageKind::quote);
    user->waitToSee("Attach Quote as PDF");
    mail.toMessage = "554 No";
    user->click("Send email");
    user->waitToSee("The mail server refused the message: 554 No");
    EXPECT_FALSE(lastNote().contains("Message to customer"));
    mail.toMessage = "250 Yes";
    user->click("Send email");
    user->waitToSee("Email sent to mette@mail.example");
    user->waitUntilGone("Message Mette Holm");
    EXPECT_EQ(lastNote(), "Message to customer (email): Quote to approve");
    ASSERT_EQ(mail.messages.size(), 1);
    const QByteArray paper = fileNameOf(JobDoc::quote, *job).toUtf8();
    EXPECT_TRUE(mail.messages[0].text.contains("''" + paper));
    EXPECT_TRUE(mail.messages[0].text.contains(QByteArray("%PDF-1").toBase64()));
}

TEST_F(Messages, WhatWasDeliveredIsNotedThoughTheDialogWasClosedMeanwhile) {
    useGateway();
    write(MessageKind::ready);
    whenAsked = [this] {
        whenAsked = [] {};
        user->click("Cancel");
        user->waitUntilGone("Message Mette Holm");
    };
    user->click("SMS");
    user->waitToSee("SMS sent to +45 12 34 56 78");
    EXPECT_EQ(lastNote(), "Message to customer (SMS): Ready to collect");
}

TEST_F(Messages, TwoClicksSendOneMessage) {
    useGateway();
    useMailServer();
    write(MessageKind::ready);
    user->doubleClick("SMS");
    user->waitToSee("SMS sent to +45 12 34 56 78");
    write(MessageKind::ready);
    user->doubleClick("Send email");
    user->waitToSee("Email sent to mette@mail.example");
    EXPECT_FALSE(eventually([&] { return gateway.requests.size() + mail.messages.size() > 2; }, 100));

    shop->settings.setupDone = true;
    shop->settings.smsAuto = {"ready"};
    shop->setStatus(shop->job(job->id), JobStatus::repairing);
    open(view<Root>());
    openJob(job->id);
    user->doubleClick("Mark ready and tell the customer");
    user->waitToSee("Ready to collect: SMS sent to Mette Holm");
    EXPECT_FALSE(eventually([&] { return gateway.requests.size() > 2; }, 100));
}

TEST_F(Messages, OtherProgramsTakeTheTextOrItIsCopied) {
    write(MessageKind::ready);
    user->fill("Message", "Klar & fin");
    {
        OtherApps apps;
        user->click("SMS");
        user->waitUntilGone("Message Mette Holm");
        EXPECT_EQ(apps.opened.toEncoded(), "sms:+4512345678&body=Klar%20%26%20fin");
        EXPECT_EQ(lastNote(), "Message to customer (SMS): Ready to collect");
    }
    write(MessageKind::delay);
    user->fill("Message", "Later");
    user->click("Email");
    user->waitToSee("Could not open email on this device. The message is copied; paste it there.");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Later");
    EXPECT_EQ(lastNote(), "Message to customer (SMS): Ready to collect");
    user->click("Copy");
    user->waitToSee("Message copied");
    EXPECT_EQ(lastNote(), "Message to customer (copied): Repair delayed");
}

TEST_F(Messages, GoWithTheirJob) {
    write(MessageKind::ready);
    shop->deleteJob(job);
    user->waitUntilGone("Message Mette Holm");
}

TEST_F(Messages, CustomersAreToldByThemselvesWhereTheShopWantsThat) {
    useGateway();
    startFlow(tellTheCustomer(job->id, MessageKind::ready));
    user->waitToSee("Ready to collect: SMS sent to Mette Holm");
    EXPECT_EQ(lastNote(), "Message to customer (SMS): Ready to collect");

    // The reason stands there until somebody has read it.
    answer.status = 403;
    startFlow(tellTheCustomer(job->id, MessageKind::ready));
    user->waitToSee("The SMS provider did not accept the key. Check it in Settings. "
                    "Ready to collect: tell Mette Holm?");
    user->click("Message");
    user->waitToSee("Message Mette Holm");
    user->click("Cancel");

    const qsizetype asked = gateway.requests.size();
    startFlow(tellTheCustomer(job->id, MessageKind::delay));
    user->waitToSee("Repair delayed: tell Mette Holm?");
    EXPECT_EQ(gateway.requests.size(), asked);

    shop->setStatus(shop->job(job->id), JobStatus::cancelled);
    user->waitUntilGone("Repair delayed: tell Mette Holm?");
}

#include "messages_test.moc"
