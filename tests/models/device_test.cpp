/*
 * Checks the title made from brand and model: a model that already starts with the brand as a
 * whole word, whatever its capitals, does not get it twice. If both are blank, the name of the
 * type is used.
 */
#include "models/device.h"

#include <gtest/gtest.h>

TEST(Device, IsCalledByItsBrandOnce) {
    const struct {
        const char *brand, *model, *title;
    } cases[]{{"Zephyr", "One", "Zephyr One"},       {"Zephyr", "zephyr One", "zephyr One"},
              {" Zephyr ", "Zephyr", "Zephyr"},      {"One", "OnePlus 9", "One OnePlus 9"},
              {"", "Zephyr One", "Zephyr One"},      {"Zephyr", "", "Zephyr"},
              {"B&O", "B&O Beogram", "B&O Beogram"}, {"", " ", "Phone"}};
    for (const auto& one : cases)
        EXPECT_EQ((Device{.type = DeviceType::phone, .brand = one.brand, .model = one.model}).title(),
                  one.title);
}
