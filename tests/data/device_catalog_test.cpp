/*
 * Tests the built-in list of devices: its entries, the search as one types, the matching of a
 * stored device and the reading of the JSON. The fixture loads the catalog before each test, and
 * its helpers turn results into "brand model" strings that are easy to compare. Search accepts
 * parts of a name and ranks the hits, whereas matching a stored device needs the whole model name
 * and a brand that does not contradict it.
 */
#include "data/device_catalog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QSet>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct DeviceModels : testing::Test {
    DeviceModels() { DeviceCatalog::load(); }

    static QStringList found(const QString& query) {
        QStringList names;
        for (const auto& device : DeviceCatalog::search(query)) names << device.brand + ' ' + device.model;
        return names;
    }
    static QString matching(const QString& brand, const QString& model) {
        Device device;
        device.brand = brand;
        device.model = model;
        const auto known = DeviceCatalog::forDevice(device);
        return known ? known->brand + ' ' + known->model : "none";
    }
};

TEST_F(DeviceModels, EveryEntryIsWellFormed) {
    QFile file(":/assets/catalog/devices.json");
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const auto entries = QJsonDocument::fromJson(file.readAll()).array();
    // The file is parsed here a second time. As one bad entry empties the whole catalog, a fault
    // in any of them shows up as a different count.
    ASSERT_EQ(DeviceCatalog::all().size(), entries.size());
    // Two empty lists would have passed the comparison above.
    ASSERT_FALSE(entries.isEmpty());

    QSet<QString> seen;
    for (const auto& value : entries) {
        const auto entry = value.toObject();
        const auto brand = entry["brand"].toString(), model = entry["model"].toString();
        const auto name = (brand + ' ' + model).toLower();
        EXPECT_FALSE(brand.isEmpty() || model.isEmpty() || seen.contains(name)) << name.toStdString();
        // The reader turns an unknown type into "other" without complaint, so a misspelt name is
        // only caught here.
        EXPECT_TRUE(enumNamed<DeviceType>(entry["type"].toString().toStdString())) << name.toStdString();
        EXPECT_TRUE(enumNamed<DeviceOs>(entry["os"].toString().toStdString())) << name.toStdString();
        seen << name;
    }
}

TEST_F(DeviceModels, TheBestMatchComesFirstThenTheNewest) {
    EXPECT_THAT(found("iphone 15"), ElementsAre("Apple iPhone 15", "Apple iPhone 15 Plus",
                                                "Apple iPhone 15 Pro", "Apple iPhone 15 Pro Max"));
    // A hyphen and a double blank separate words just as one blank does, while the plus in the
    // next query does count.
    EXPECT_EQ(found("Apple  iPhone-15").first(), "Apple iPhone 15");
    EXPECT_EQ(found("galaxy s24+").first(), "Samsung Galaxy S24+");
    EXPECT_THAT(found("samsung s24"), ElementsAre("Samsung Galaxy S24", "Samsung Galaxy S24+",
                                                  "Samsung Galaxy S24 Ultra", "Samsung Galaxy S24 FE"));
    // A word's beginning counts more than its middle, whatever the year.
    EXPECT_EQ(found("se 2nd").first(), "Apple Watch SE (2nd gen) 40mm");

    const auto phones = DeviceCatalog::search("iphone");
    ASSERT_EQ(phones.size(), 12);
    // Neighbours may share a year, but a later hit is never newer than the one before it.
    for (int i = 1; i < phones.size(); ++i) EXPECT_GE(phones[i - 1].year, phones[i].year);
    // Finds nothing, rather than listing the whole catalog.
    EXPECT_THAT(found(" .-é "), IsEmpty());
    // Every word has to fit the same device.
    EXPECT_THAT(found("iphone galaxy"), IsEmpty());
}

TEST_F(DeviceModels, AStoredDeviceIsRecognised) {
    EXPECT_EQ(matching("APPLE", "iphone-15"), "Apple iPhone 15");
    EXPECT_EQ(matching("", "iPhone 15"), "Apple iPhone 15");
    // A brand that is given must agree, though an empty one is no obstacle.
    EXPECT_EQ(matching("Samsung", "iPhone 15"), "none");
    EXPECT_EQ(matching("Apple", ""), "none");
}

TEST_F(DeviceModels, AModelIsKnownByItsWholeNameAlone) {
    // The known column is brand, blank and model, so an entry starting with a blank means that the
    // brand stayed empty. Where no single device fits, the fields stay as typed: "8 pro" alone is
    // left as it is, but with the brand Realme it becomes "realme 8 Pro". A brand typed into the
    // model field is moved to its own.
    const struct {
        const char *brand, *model, *known;
    } cases[]{{"", "iphone 13", "Apple iPhone 13"},
              {"apple", "iPhone 13", "Apple iPhone 13"},
              {"", "Apple iPhone 13", "Apple iPhone 13"},
              {"Samsung", "galaxy s21", "Samsung Galaxy S21"},
              {"Samsung", "iPhone 13", "Samsung iPhone 13"},
              {"", "iPhone", " iPhone"},
              {"", "8 pro", " 8 pro"}, // of several makers
              {"Realme", "8 pro", "realme 8 Pro"}};
    for (const auto& [brand, model, known] : cases) {
        Device device{.brand = brand, .model = model};
        DeviceCatalog::nameAsKnown(device);
        EXPECT_EQ(device.brand + ' ' + device.model, known);
    }
}

TEST_F(DeviceModels, SpecsSayWhatIsKnown) {
    // The extra parentheses keep the macro from splitting its arguments at the commas inside the
    // braces.
    EXPECT_EQ((CatalogDevice{.year = 2023, .screen = 6.1, .battery = 3349}).specs(),
              "2023 · 6.1″ · 3349 mAh");
    EXPECT_EQ((CatalogDevice{.year = 2020, .screen = 13}).specs(), "2020 · 13″");
    // A size of zero means unknown and is left out, together with its unit.
    EXPECT_EQ((CatalogDevice{.year = 2016, .screen = 0}).specs(), "2016");
}

TEST_F(DeviceModels, ACatalogIsReadWholeOrNotAtAll) {
    // What is tolerated: an unknown type becomes other, 2020.9 is cut to 2020, and a null battery
    // counts as 0.
    const QByteArray good =
        R"({"brand": "A", "model": "B", "type": "toaster", "year": 2020.9, "screen": 5, "battery": null})";
    const auto devices = DeviceCatalog::read("[" + good + "]");
    ASSERT_EQ(devices.size(), 1);
    EXPECT_EQ(devices[0].type, DeviceType::other);
    EXPECT_EQ(devices[0].year, 2020);
    EXPECT_FALSE(devices[0].battery);
    // Each of these is enough to lose the good entry before it: a missing screen, a year in
    // quotes, a battery that is text, an element that is no object, and broken JSON.
    for (const QByteArray bad :
         {R"({"brand": "A", "model": "B", "year": 2020})", R"({"year": "2020", "screen": 5})",
          R"({"year": 2020, "screen": 5, "battery": "big"})", "7", "{"})
        EXPECT_THAT(DeviceCatalog::read("[" + good + "," + bad + "]"), IsEmpty()) << bad.toStdString();
    // A single object without the list around it is not accepted.
    EXPECT_THAT(DeviceCatalog::read(good), IsEmpty());
}

} // namespace
