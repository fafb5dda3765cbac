/*
 * Checks how board files are parsed or refused, how a reading is judged against the median of
 * known good boards, and which manual sources a device gets. The tests for readings go through a
 * shop in which devices, jobs and readings are created first, while the others call plain
 * functions on text or device data.
 */
#include "data/board.h"
#include "data/known_good.h"
#include "data/manual_sources.h"
#include "support/shop.h"
#include "util/errors.h"

#include <gtest/gtest.h>

TEST(Boards, TheSampleIsReadAndOtherFilesAreRefused) {
    const Board board = readBoard(sampleBoard());
    EXPECT_GT(board.parts.size(), 30);
    EXPECT_EQ(board.parts[0].pins[0].net, "AC_IN_1");
    // Gives the message of the refusal, or an empty string when the file is read, so comparing
    // with "" below means success.
    const auto problem = [](const QByteArray& file) -> QString {
        try {
            readBoard(file);
        } catch (const ShownError& error) {
            return error.message;
        }
        return {};
    };
    for (const QByteArray& foreign : {QByteArray(), QByteArray("str_length: 5 5"), QByteArray(5000, '\0')})
        EXPECT_TRUE(problem(foreign).contains("can't read")) << foreign.toStdString();
    const QByteArray begin = "quelmo board 1\r\npart U1 top 1 1 5 5\r\n";
    EXPECT_EQ(problem(begin + "pin 1 2 2\r\n"), "");
    for (const char* line : {"pin 1 nan 2 GND", "pin 1 2", "part U2 left 1 1 1 1", "part U2 top 1 1 0 1"})
        EXPECT_EQ(problem(begin + line), "The board file is damaged at line 3.") << line;
}

TEST(KnownGood, ReadingsAreComparedWithTheMedianOfWorkingBoardsOfTheModel) {
    TestShop shop;
    const auto owner = shop.addCustomer("Mette Holm");
    const auto add = [&](const QString& model, const QString& value, bool good) {
        const auto device = shop->upsertDevice({.customerId = owner->id, .brand = "Apple", .model = model});
        const auto job = shop->createJob(owner->id, device->id, "");
        shop->addReading(job, {.net = "VCC", .value = value, .goodBoard = good});
        return device;
    };
    const auto device = add("iPhone 13", "0,512", true);
    add(" iphone 13", "530", true);
    add("iPhone 13", "900", false);
    add("iPhone 14", "10", true);
    add("iPhone 13", "OL", true);
    // Two readings count: 0,512 is taken as 512, and 530 matches despite the space and case of its
    // model. The median is (512 + 530) / 2 = 521. The bad board, the other model and OL, which is
    // no number, drop out.
    const auto good = knownGood(goodReadings(*shop, *device), "VCC", ReadingKind::diode);
    ASSERT_TRUE(good);
    EXPECT_EQ(good->count, 2);
    EXPECT_EQ(good->median, 521);
    EXPECT_FALSE(knownGood(goodReadings(*shop, *device), "VCC", ReadingKind::voltage));

    // For a diode 50 off 500 still passes and 51 doesn't. Against 0 a percentage alone would allow
    // nothing, yet 5 passes.
    EXPECT_EQ(compareReading(ReadingKind::diode, 550, 500), ReadingMatch::ok);
    EXPECT_EQ(compareReading(ReadingKind::diode, 551, 500), ReadingMatch::off);
    EXPECT_EQ(compareReading(ReadingKind::diode, 5, 0), ReadingMatch::ok);
    EXPECT_EQ(compareReading(ReadingKind::resistance, 120, 100), ReadingMatch::ok);
}

TEST(ManualSources, FitTheMaker) {
    const auto about = [](const char* brand, const char* model, DeviceType type) {
        QStringList all;
        for (const ManualSource& one : manualSourcesFor({.type = type, .brand = brand, .model = model}))
            all << one.url.section('/', 3) + (one.official ? "*" : "");
        return all.join(' ');
    };
    using enum DeviceType;
    EXPECT_EQ(about("", " ", phone), "");
    EXPECT_EQ(about("Apple", "iPhone 15 Pro", phone),
              "en-us/docs/iphone* en-US/manuals* Search?query=Apple+iPhone+15+Pro "
              "search?q=Apple+iPhone+15+Pro+service+manual");
    EXPECT_TRUE(about("", "MacBook Air", laptop).startsWith("en-us/docs/mac* "));
    EXPECT_TRUE(about("Apple", "Studio Display", other).startsWith("en-us/docs/displays* "));
    EXPECT_TRUE(about("Apple", "", tablet).startsWith("en-us/docs/ipad* "));
    EXPECT_EQ(about("Samsung", "Galaxy S23", phone),
              "Search?query=Samsung+Galaxy+S23* search?q=Samsung+Galaxy+S23+service+manual");
    EXPECT_EQ(about("B&W", "P7", other), "Search?query=B%26W+P7 search?q=B%26W+P7+service+manual");
}
