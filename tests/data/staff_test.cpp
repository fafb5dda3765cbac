#include "support/shop.h"

#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(Staff, RightsFollowTheSignedInPerson) {
    TestShop shop;
    shop->settings.staffLock = true;
    EXPECT_TRUE(shop->can(Permission::reports)); // no owner with a PIN: the lock is not in force
    finished(shop->setPin("Anna", "1234"));
    shop->settings.staff["Anna"].owner = true;
    finished(shop->setPin("Bo", "5678"));
    EXPECT_TRUE(shop->locked());
    EXPECT_FALSE(shop->can(Permission::counter));

    EXPECT_FALSE(finished(shop->signIn("Bo", "1234")));
    EXPECT_TRUE(finished(shop->signIn("Bo", "5678")));
    EXPECT_TRUE(shop->can(Permission::counter));
    EXPECT_FALSE(shop->can(Permission::refunds));
    EXPECT_EQ(shop->actor(), "Bo");
    shop->signOut();
    EXPECT_TRUE(finished(shop->signIn("Anna", "1234")));
    EXPECT_TRUE(shop->can(Permission::refunds));
}

TEST(Staff, EveryWrongPinInARowMakesTheWaitLonger) {
    TestShop shop;
    finished(shop->setPin("Anna", "1234"));
    for (const auto wait : {0s, 0s, 2s, 4s, 8s, 16s, 32s, 64s, 128s, 256s, 300s, 300s}) {
        EXPECT_FALSE(finished(shop->checkPin("Anna", "0000")));
        EXPECT_EQ(shop->pinWait("Anna"), wait);
        if (wait > 0s) {
            EXPECT_FALSE(finished(shop->checkPin("Anna", "1234")));
        }
        shop.now = shop.now + wait;
    }
    EXPECT_TRUE(finished(shop->checkPin("Anna", "1234")));
    EXPECT_FALSE(finished(shop->checkPin("Anna", "0000")));
    EXPECT_EQ(shop->pinWait("Anna"), 0s);
}

TEST(Staff, ManyTriesAtOnceAreNoWayAroundTheWait) {
    TestShop shop;
    finished(shop->setPin("Anna", "1234"));
    std::vector<Task<bool>> checks;
    for (const char* pin : {"0000", "0001", "0002", "1234"}) checks.push_back(shop->checkPin("Anna", pin));
    for (auto& check : checks) EXPECT_FALSE(finished(std::move(check)));
}

TEST(Staff, HashesKeepTheirFormAndOldOnesAreRenewed) {
    TestShop shop;
    // SHA-256 and PBKDF2 of the same salt and PIN, worked out with another program.
    StaffProfile& anna = shop->settings.staff["Anna"];
    anna.salt = "c2FsdA==";
    anna.pinHash = "5xVf15q82/ns7lxYNwTLoNG3eBZsOHp5T8S49G1olk8=";
    EXPECT_FALSE(finished(shop->checkPin("Anna", "4321")));
    EXPECT_TRUE(finished(shop->checkPin("Anna", "1234")));
    EXPECT_EQ(shop->settings.staff["Anna"].pinHash, "p2$5e6yogXgNlWw68/ra0/fFhk++AhHYgEqQKoEH7SSIDQ=");
    EXPECT_TRUE(finished(shop->checkPin("Anna", "1234")));
}

TEST(Staff, ARecoveryCodeWorksHoweverItIsTyped) {
    TestShop shop;
    const QString code = finished(shop->createRecoveryCode());
    EXPECT_TRUE(QRegularExpression("^([A-HJ-NP-Z2-9]{4}-){2}[A-HJ-NP-Z2-9]{4}$").match(code).hasMatch())
        << qPrintable(code);
    EXPECT_TRUE(finished(shop->checkRecoveryCode(code.toLower().replace('-', ' '))));
    for (const auto wait : {0s, 0s, 30s, 60s, 90s}) {
        EXPECT_FALSE(finished(shop->checkRecoveryCode("AAAA-AAAA-AAAA")));
        EXPECT_EQ(shop->recoveryWait(), wait);
        shop.now = shop.now + wait;
    }
    EXPECT_TRUE(finished(shop->checkRecoveryCode(code)));
}
