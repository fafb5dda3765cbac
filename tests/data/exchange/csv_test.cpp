#include "data/exchange/csv.h"

#include "models/format.h"

#include <gtest/gtest.h>

TEST(Csv, IsReadAsTypedAndRunsNothing) {
    AppSettings shop;
    shop.numberStyle = NumberStyle::dotComma;
    Fmt::with(shop, [] {
        EXPECT_EQ(toCsv({{"a;b", "say \"hi\"", "1,5"}, {}, {"two\nlines", csvNum(-1234.5)}}),
                  QChar(0xFEFF) +
                      QString("\"a;b\";\"say \"\"hi\"\"\";1,5\r\n\r\n\"two\nlines\";-1234,50\r\n"));
        EXPECT_EQ(toCsv({{"=1+1", "@x", "\tx", "+45 12 (34)", "-2,5", "-2+3", "+x\n"}}),
                  QChar(0xFEFF) + QString("'=1+1;'@x;'\tx;+45 12 (34);-2,5;'-2+3;\"'+x\n\"\r\n"));
    });
    shop.numberStyle = NumberStyle::commaDot;
    Fmt::with(shop, [] {
        EXPECT_EQ(toCsv({{"a;b", csvNum(3.24, 1)}}), QChar(0xFEFF) + QString("a;b,3.2\r\n"));
    });
}
