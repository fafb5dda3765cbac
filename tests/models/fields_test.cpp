#include "models/fields.h"
#include "models/line_item.h"

#include <gtest/gtest.h>

TEST(Fields, ALineIsReadAndWrittenTheSame) {
    const std::string text =
        R"({"description":"Skærm \"X\"\u001f😀","qty":2.0,"unitPrice":0.1,"isPart":false,"itemId":"a","unitCost":0.0,"serial":"S"})";
    EXPECT_EQ(writeRecord(readRecord<LineItem>(text)), text);
}
