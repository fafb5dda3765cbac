#include "support/shop.h"

#include <gtest/gtest.h>

TEST(Numbering, EachSeriesHasItsFormAndCounter) {
    TestShop shop;
    shop->settings.nextJobNumber = 41;
    EXPECT_EQ(shop->issueNumber(NumberKind::job), "QM-2026-0041");
    shop->settings.jobPrefix = " ";
    EXPECT_EQ(shop->issueNumber(NumberKind::job), "2026-0042");
    shop->settings.jobPrefix = "T"; // never as a provisional one
    EXPECT_EQ(shop->issueNumber(NumberKind::job), "T2026-0043");
    EXPECT_EQ(shop->issueNumber(NumberKind::receipt), "R-2026-00001");
    EXPECT_EQ(shop->issueNumber(NumberKind::order), "PO-2026-0001");
    EXPECT_EQ(shop->formatNumber(NumberKind::invoice, 12345, Time::local(2025)), "INV-2025-12345");
    EXPECT_EQ(shop->issueNumber(NumberKind::creditNote), "CN-2026-0001");
    shop->settings.creditNoteSeries = "invoice";
    EXPECT_EQ(shop->issueNumber(NumberKind::invoice), "INV-2026-0001");
    EXPECT_EQ(shop->issueNumber(NumberKind::creditNote), "INV-2026-0002");
}

TEST(Numbering, IssuedNumbersAreNeverTakenForProvisionalOnes) {
    for (const char* number : {"T-1A2B-1", "T-2026-7", "T-1234-1000"})
        EXPECT_TRUE(AppStore::isTempNumber(number)) << number;
    for (const char* number : {"T-2026-0001", "T-2026-1000", "T-2026-00001", "T2026-0001", "INV-2026-1000"})
        EXPECT_FALSE(AppStore::isTempNumber(number)) << number;
}

TEST(Numbering, CountersOnlyGoBackInAShopWithoutDocuments) {
    TestShop shop;
    EXPECT_TRUE(shop->setNextNumber("invoice", 50));
    EXPECT_TRUE(shop->setNextNumber("invoice", 20));
    shop->jobs.push_back(std::make_shared<Job>());
    EXPECT_FALSE(shop->setNextNumber("invoice", 10));
    EXPECT_TRUE(shop->setNextNumber("invoice", 30));
    EXPECT_FALSE(shop->setNextNumber("order", 5));
    EXPECT_FALSE(shop->setNextNumber("job", 0));
    EXPECT_EQ(shop->settings.nextInvoiceNumber, 30);
}

TEST(Numbering, OtherComputersGiveTemporaryNumbers) {
    TestShop shop;
    TestMember member;
    shop->memberClient = &member;
    EXPECT_EQ(shop->issueNumber(NumberKind::invoice), "T-1A2B-1");
    EXPECT_EQ(shop->settings.nextInvoiceNumber, 1);
    EXPECT_THROW(shop->requireMain(), MainUnavailable);
    member.reachable = true;
    EXPECT_NO_THROW(shop->requireMain());
}
