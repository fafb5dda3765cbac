#include "support/own_home.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <cstdlib>

// Runs without a display; a test program that needs widgets brings its own application object.
int main(int argc, char** argv) {
    // A zone with summer time, whatever the machine's own.
    setenv("TZ", "Europe/Copenhagen", 1);
    const OwnHome home;
    testing::InitGoogleTest(&argc, argv);
    QCoreApplication app(argc, argv);
    return RUN_ALL_TESTS();
}
