#include "data/device_catalog.h"
#include "support/everyone.h"
#include "support/shop.h"
#include "support/user.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/device_dialog.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shop/open.h"

#include <gtest/gtest.h>

namespace {

struct Dialogs : testing::Test {
    Dialogs() {
        store = &*shop;
        editCustomer = showCustomerDialog;
    }
    ~Dialogs() override { store = nullptr; }

    // Runs a dialog; `answer` is what it gave once it has closed.
    Task<> run(Task<std::optional<QString>> dialog) {
        answer = co_await dialog;
        closed = true;
    }
    std::optional<QString> closedWith() {
        user.waitFor([this] { return closed; }, "the dialog to close");
        closed = false;
        return answer;
    }

    TestShop shop;
    std::optional<QString> answer;
    bool closed = false;
    Window window{text("Counter")};
    User user{window};
};

} // namespace

TEST_F(Dialogs, OnlyWhatWasEditedGoesIntoTheStoredCustomer) {
    const auto customer = shop.addCustomer("Café Solsikken");
    Customer& about = shop.change(customer);
    about.kind = CustomerKind::business;
    about.contactPerson = "Ida";
    about.phone = "11223344";
    run(showCustomerDialog(customer->id));
    user.waitToSee("Edit customer");
    expectEveryoneCanUse(window);
    user.fill("Address", " Havnegade 4 ");
    user.fill("EAN number (optional)", "579 0000 123456");

    // Meanwhile, on another computer.
    shop.change(customer).phone = "99887766";
    user.click("Save");
    EXPECT_EQ(closedWith(), customer->id);
    const auto saved = shop->customer(customer->id);
    EXPECT_EQ(saved->address, "Havnegade 4");
    EXPECT_EQ(saved->ean, "5790000123456");
    EXPECT_EQ(saved->phone, "99887766");
    EXPECT_EQ(saved->contactPerson, "Ida");

    run(showCustomerDialog(customer->id));
    user.click("Private");
    user.click("Save");
    closedWith();
    EXPECT_EQ(shop->customer(customer->id)->contactPerson, "");
    EXPECT_EQ(shop->customer(customer->id)->ean, "");
}

TEST_F(Dialogs, AKnownCustomerIsOfferedBeforeANewOneIsMade) {
    const auto known = shop.addCustomer("Mette Holm");
    shop.change(known).phone = "+45 12 34 56 78";
    run(showCustomerDialog());
    user.click("Save");
    user.waitToSee("Required");
    user.type("M. Holm");
    user.fill("Phone", "12345678");
    user.click("Save");
    user.waitToSee("Already a customer?");
    user.click("Back");
    user.waitUntilGone("Already a customer?");
    EXPECT_EQ(user.valueOf("Full name"), "M. Holm");
    user.click("Save");
    user.click("Use this");
    EXPECT_EQ(closedWith(), known->id);
    EXPECT_EQ(shop->customers.size(), 1u);

    run(showCustomerDialog());
    user.type("Mette Holm");
    user.press(Qt::Key_Return);
    user.click("Create new anyway");
    EXPECT_EQ(closedWith(), shop->customers.back()->id);
    EXPECT_EQ(shop->customers.size(), 2u);
}

TEST_F(Dialogs, WhatWasTypedIsNotThrownAwayWithoutAQuestion) {
    run(showCustomerDialog());
    user.click("Business");
    user.press(Qt::Key_Escape);
    EXPECT_EQ(closedWith(), std::nullopt);

    run(showCustomerDialog());
    user.type("A");
    user.press(Qt::Key_Backspace);
    user.press(Qt::Key_Escape);
    user.waitToSee("Discard what you typed?");
    user.press(Qt::Key_Escape);
    user.waitUntilGone("Discard what you typed?");
    user.clickAt({5, 5});
    user.click("Discard");
    EXPECT_EQ(closedWith(), std::nullopt);
    EXPECT_TRUE(shop->customers.empty());
}

TEST_F(Dialogs, ANewDeviceIsRegisteredForACustomerWhoIsFoundOrAdded) {
    const auto mette = shop.addCustomer("Mette Holm");
    run(showDeviceDialog({}));
    user.click("Save");
    user.waitToSee("Choose a customer");
    expectEveryoneCanUse(window);
    user.fill("Customer", "mett");
    user.press(Qt::Key_Return);
    EXPECT_EQ(user.valueOf("Customer"), "Mette Holm");
    user.click("Save");
    user.waitToSee("Type the device brand or model");
    user.fill("Customer", "Mette"); // no longer the one who was chosen
    user.press(Qt::Key_Escape);
    user.click("Save");
    user.waitToSee("Choose a customer");

    user.click("New customer");
    user.type("Jonas Berg");
    user.press(Qt::Key_Return);
    user.waitToSee("Register device");
    EXPECT_EQ(user.valueOf("Customer"), "Jonas Berg");
    user.fill("Brand", "Technics");
    user.fill("Version / firmware", "1.0");
    user.click("Turntable");
    user.click("Save");
    const auto device = shop->device(*closedWith());
    ASSERT_TRUE(device);
    EXPECT_EQ(shop->customer(device->customerId)->name, "Jonas Berg");
    EXPECT_EQ(device->type, DeviceType::turntable);
    EXPECT_EQ(device->os, DeviceOs::none);
    EXPECT_EQ(device->osVersion, "");
}

TEST_F(Dialogs, WhoWasDeletedMeanwhileGetsNoDeviceAndOpensNoDialog) {
    const auto mette = shop.addCustomer("Mette Holm");
    run(showDeviceDialog({}));
    user.fill("Customer", "mett");
    user.press(Qt::Key_Return);
    user.fill("Brand", "Technics");
    shop->deleteCustomer(mette);
    user.click("Save");
    user.waitToSee("Choose a customer");
    EXPECT_TRUE(shop->devices.empty());
    user.press(Qt::Key_Escape);
    user.click("Discard");
    EXPECT_EQ(closedWith(), std::nullopt);

    run(showCustomerDialog(mette->id));
    user.waitToSee("This customer was deleted.");
    EXPECT_EQ(closedWith(), std::nullopt);
    run(showDeviceDialog({.deviceId = "gone"}));
    user.waitToSee("This device was deleted.");
    EXPECT_EQ(closedWith(), std::nullopt);
}

TEST_F(Dialogs, OnlyWhatWasEditedGoesIntoTheStoredDevice) {
    DeviceCatalog::load();
    const auto device = shop.addDevice(shop.addCustomer("Mette Holm"), DeviceType::laptop, "SN1");
    shop->deleteCustomer(shop->customers.front()); // takes the device along
    shop->upsertDevice(*device);
    run(showDeviceDialog({.deviceId = device->id}));
    EXPECT_EQ(user.valueOf("Customer"), "");
    user.fill("Model", "iphone 13 mini");
    user.press(Qt::Key_Return);
    shop.change(device).serial = "SN2";
    user.click("Save");
    EXPECT_EQ(closedWith(), device->id);
    const auto saved = shop->device(device->id);
    EXPECT_EQ(saved->brand + " " + saved->model, "Apple iPhone 13 mini");
    EXPECT_EQ(saved->type, DeviceType::phone);
    EXPECT_EQ(saved->serial, "SN2");
    EXPECT_EQ(saved->customerId, device->customerId);
}
