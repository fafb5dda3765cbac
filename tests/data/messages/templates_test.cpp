#include "data/messages/links.h"
#include "data/messages/templates.h"
#include "support/shop.h"

#include <gtest/gtest.h>

TEST(Templates, AreFilledForTheJob) {
    TestShop shop;
    auto& settings = shop->settings;
    settings.businessName = "Fix {it}";
    settings.phone = "11 22 33 44";
    const auto anna = shop.addCustomer("Anna Maria Berg");
    const auto phone = shop.addDevice(anna, DeviceType::phone);
    shop.change(phone).model = "iPhone 13";
    const auto job = shop->createJob(anna->id, phone->id, "Broken");
    shop.change(job).lineItems = {{.description = "Screen", .qty = 1, .unitPrice = 1000},
                                  {.description = "Labour"}};
    const auto filled = [&](const QString& text) { return fillMessage(text, *shop->job(job->id), *shop); };

    EXPECT_EQ(
        filled(templateOf(MessageKind::quote, settings)),
        "Hi Anna, your iPhone 13 needs: Screen, Labour. The price is 1.000,00 kr. Reply YES to approve, or "
        "call us on 11 22 33 44. Job " +
            job->number + ".\nFix {it}");
    settings.phone = " ";
    EXPECT_TRUE(filled(templateOf(MessageKind::quote, settings))
                    .contains("Reply YES to approve. Job " + job->number));
    EXPECT_EQ(filled("{Job} {nonsense} {invoice}"), "{Job} {nonsense} " + job->number);
    EXPECT_EQ(filled("Due {due_date}. Wait... {payment_link} now"), "Due . Wait... now");

    settings.mobilePayNumber = "123";
    settings.paymentInfo = "Cash only";
    EXPECT_EQ(filled("{payment_details}"), "MobilePay: 123. Cash only");
    settings.iban = "DK5000400440116243";
    settings.paymentLink = "https://pay.example/{invoice}";
    EXPECT_EQ(filled("{payment_details}"), "Pay online: https://pay.example/" + job->number +
                                               " MobilePay: 123. IBAN DK50 0040 0440 1162 43.");

    settings.messageTemplates["ready"] = "  \n";
    EXPECT_EQ(templateOf(MessageKind::ready, settings), builtInTemplate(MessageKind::ready));
    settings.messageTemplates["ready"] = " Ready! ";
    EXPECT_EQ(templateOf(MessageKind::ready, settings), " Ready! ");

    shop.change(job).customerId = "gone";
    EXPECT_TRUE(filled(templateOf(MessageKind::received, settings)).startsWith("Hi, we have"));
}

TEST(Templates, AskForWhatTheWholeInvoiceIsOwed) {
    TestShop shop;
    const auto anna = shop.addCustomer("Anna Berg");
    const auto phone = shop.addDevice(anna, DeviceType::phone);
    for (const double price : {100, 250})
        shop.change(shop->createJob(anna->id, phone->id, "Broken")).lineItems = {
            {.description = "Screen", .qty = 1, .unitPrice = price}};
    shop->issueCombinedInvoice(anna->id, shop->jobs);
    EXPECT_EQ(fillMessage("{balance}", *shop->jobs[0], *shop), "350,00 kr.");
}

TEST(Templates, GreetTheContactOfACompany) {
    TestShop shop;
    shop->settings.businessName = "Fixit";
    const auto company = shop.addCustomer("Nordic Ltd.");
    shop.change(company).kind = CustomerKind::business;
    Appointment visit{.customerId = company->id, .at = Time::local(2026, 3, 6, 14, 30)};
    EXPECT_EQ(appointmentReminder(visit, *shop),
              "Hi Nordic, a reminder of your appointment on 06.03.2026 at 14:30. See you then!\nFixit");
    shop.change(company).contactPerson = " Bo  Holm";
    visit.deviceId = shop.addDevice(company, DeviceType::tablet)->id;
    EXPECT_EQ(
        appointmentReminder(visit, *shop),
        "Hi Bo, a reminder of your appointment on 06.03.2026 at 14:30 for your Tablet. See you then!\nFixit");
}

TEST(MessageLinks, CallNumbersFromAnywhere) {
    struct Case {
        const char *phone, *country, *digits;
    };
    for (const Case& c :
         {Case{"12 34 56 78", "dk", "4512345678"}, Case{"+49 (0) 170 1", "DK", "491701"},
          Case{"0046 70 1", "DK", "46701"}, Case{"070-123", "SE", "4670123"}, Case{"06 30 1", "HU", "36301"},
          Case{"02 12", "IT", "390212"}, Case{"212 555 0100", "US", "12125550100"},
          Case{"1 212 555 0100", "US", "12125550100"}, Case{"1125550100", "CA", "11125550100"},
          Case{"12", "XX", "12"}, Case{"none", "DK", ""}})
        EXPECT_EQ(internationalDigits(c.phone, c.country), c.digits) << c.phone;
}

TEST(MessageLinks, CarryTheText) {
    EXPECT_EQ(smsUri(" +45 12-34", "Hej & Å!"), "sms:+451234&body=Hej%20%26%20%C3%85!");
    EXPECT_EQ(whatsAppUri("1234", "DK", "a+b"), "https://wa.me/451234?text=a%2Bb");
    EXPECT_EQ(emailUri(" a?b@c.example ", "Job 1", "x\ny"),
              "mailto:a%3Fb@c.example?subject=Job%201&body=x%0Ay");
}
