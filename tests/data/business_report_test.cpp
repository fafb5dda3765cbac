#include "data/business_report.h"

#include <gtest/gtest.h>

TEST(BusinessReport, SumsAndRanksWhatItHolds) {
    BusinessReport report;
    EXPECT_FALSE(report.avgTurnaroundDays() || report.medianTurnaroundDays());
    report.salesByRate = {{.rate = 25, .net = 100, .tax = 25, .gross = 125},
                          {.rate = 0, .net = 40, .gross = 40}};
    report.purchasesByRate = {{.rate = 25, .net = 60, .tax = 15, .gross = 75}};
    report.marginTax = 8;
    EXPECT_EQ(report.result(), 80);
    EXPECT_EQ(report.taxToPay(), 18);

    report.turnaroundDays = {3, 1, 2};
    EXPECT_EQ(report.medianTurnaroundDays(), 2);
    report.turnaroundDays = {4, 1, 2, 3};
    EXPECT_EQ(report.medianTurnaroundDays(), 2.5);

    for (int i = 0; i < 12; ++i) report.itemsByKey[QString::number(i)] = {"item", 1, i * 10.0};
    ASSERT_EQ(report.topItems().size(), 10);
    EXPECT_EQ(report.topItems().first().net, 110);
}
