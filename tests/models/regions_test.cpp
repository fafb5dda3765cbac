#include "models/regions.h"

#include <gtest/gtest.h>

#include <QSet>

namespace {

TEST(Regions, EveryCountryHasAKnownCurrency) {
    QSet<QString> countries, codes;
    for (const auto& currency : currencies()) codes += currency.code;
    for (const auto& preset : countryPresets()) {
        countries += preset.code;
        EXPECT_TRUE(codes.contains(preset.currency)) << preset.code.toStdString();
    }
    EXPECT_EQ(countries.size(), 49);
    EXPECT_EQ(codes.size(), 42);
}

TEST(Regions, AreFoundByTheirExactCode) {
    const auto* denmark = presetFor("DK");
    ASSERT_TRUE(denmark);
    EXPECT_EQ(denmark->registrationLabel, "CVR no.");
    EXPECT_EQ(denmark->taxRate, 25);
    EXPECT_EQ(currencyInfo(denmark->currency)->symbol, "kr.");
    EXPECT_FALSE(presetFor("dk") || presetFor("") || currencyInfo("eur"));
}

} // namespace
