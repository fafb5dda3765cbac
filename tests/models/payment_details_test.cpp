#include "models/payment_details.h"

#include <gtest/gtest.h>

TEST(PaymentDetails, ChecksAndShowsAccounts) {
    EXPECT_EQ(formatIban(" de89 3704004 40532013000"), "DE89 3704 0044 0532 0130 00");
    EXPECT_TRUE(validIban("gb29 NWBK 6016 1331 9268 19"));
    for (const char* wrong : {"", "DE89370400440532013001", "DEA9370400440532013000", "DE8937040044\n"})
        EXPECT_FALSE(validIban(wrong)) << wrong;
    EXPECT_TRUE(validBic("deutdeff") && validBic("DEUTDEFF500"));
    EXPECT_FALSE(validBic("DEUTDEFF5") || validBic("DEUTDEFF50"));
}

TEST(PaymentDetails, FillsThePaymentLink) {
    AppSettings settings;
    settings.paymentLink = " https://pay.example/?a={amount}&i={invoice} ";
    EXPECT_EQ(paymentLinkFor(settings, "Invoice 1+2 & Ø", 0.005),
              "https://pay.example/?a=0.01&i=Invoice%201%2B2%20%26%20%C3%98");
    // A half cent, stored a little below it, is shown rounded up.
    EXPECT_TRUE(paymentLinkFor(settings, "1", 1215.675)->contains("1215.68"));
    EXPECT_EQ(paymentLinkFor(settings, "1", 0.004), std::nullopt);
    settings.paymentLink.clear();
    EXPECT_EQ(paymentLinkFor(settings, "1", 10), std::nullopt);
}

TEST(PaymentDetails, WritesTheCodeForBankingApps) {
    CreditTransfer transfer{.bic = "wrong",
                            .iban = "de89370400440532013000",
                            .name = QString(80, 'N'),
                            .remittance = " Invoice 7 ",
                            .euros = 12.5};
    EXPECT_EQ(epcQrPayload(transfer), "BCD\n002\n1\nSCT\n\n" + QString(70, 'N') +
                                          "\nDE89370400440532013000\nEUR12.50\n\n\nInvoice 7");
    for (const double amount : {0.0, -1.0, 1e9}) {
        transfer.euros = amount;
        EXPECT_EQ(epcQrPayload(transfer), std::nullopt) << amount;
    }
}
