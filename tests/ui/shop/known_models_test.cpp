#include "ui/shop/known_models.h"

#include <gtest/gtest.h>

TEST(KnownModels, WhatIsTypedTellsTypeAndSystemUnlessTheTypeWasChosen) {
    struct Case {
        QStringList typed; // brand, model, one after the other
        DeviceType chosen;
        DeviceType type;
        DeviceOs os;
    };
    using enum DeviceType;
    const Case cases[]{{{"", "iPhone 13"}, other, phone, DeviceOs::ios},
                       {{"", "iPhone 13", "Samsung", "Galaxy XCover 99"}, other, phone, DeviceOs::android},
                       {{"Apple", "iPhone 99"}, phone, phone, DeviceOs::ios},
                       {{"", "iPhone 13", "", "iPhone 13 dock"}, turntable, turntable, DeviceOs::none}};
    for (const Case& one : cases) {
        const bool isChosen = one.chosen != other;
        Form<Device> form{Device{.type = one.chosen, .os = usualOs(one.chosen)}, [] {}};
        for (qsizetype i = 0; i < one.typed.size(); i += 2) {
            form.set(&Device::brand, one.typed[i]);
            form.set(&Device::model, one.typed[i + 1]);
            takeTypedModel(form, isChosen);
        }
        EXPECT_EQ(form->type, one.type) << one.typed.join(' ').toStdString();
        EXPECT_EQ(form->os, one.os) << one.typed.join(' ').toStdString();
    }
}
