#include "models/reading_value.h"

#include <gtest/gtest.h>

namespace {

TEST(ReadingValue, DiodeValuesAreKeptInMillivolts) {
    const std::pair<const char*, const char*> cases[]{
        {"0,512", "512"},  {" 0.5 ", "500"}, {"-0.45", "-450"},  {"0.0004", "0"},
        {"2.999", "2999"}, {"512", "512"},   {"512.3", "512.3"}, {"3.0", "3.0"},
        {"3", "3"},        {"OL", "OL"},     {"1.2.3", "1.2.3"}, {"", ""}};
    for (const auto& [typed, stored] : cases) EXPECT_EQ(diodeMillivolts(typed), stored) << typed;
    EXPECT_EQ(storedDiode(-2.5), "-3");
    EXPECT_EQ(storedDiode(512.25), "512.25");
}

TEST(ReadingValue, NumbersArePlain) {
    const std::pair<double, const char*> cases[]{
        {512, "512"},        {0.1 + 0.2, "0.3"}, {-0.0, "0"},   {1234.567891, "1234.56789"},
        {1e-7, "0.0000001"}, {1e-13, "0"},       {1200, "1200"}};
    for (const auto& [value, shown] : cases) EXPECT_EQ(plainNumber(value), shown);
}

} // namespace
