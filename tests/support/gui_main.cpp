#include "support/own_home.h"
#include "ui/kit/theme.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <cstdlib>

// For tests that use screens. No display is needed, and no window appears on the one that is there unless
// QT_QPA_PLATFORM asks for it.
int main(int argc, char** argv) {
    if (!getenv("QT_QPA_PLATFORM")) setenv("QT_QPA_PLATFORM", "offscreen", 1);
    setenv("TZ", "Europe/Copenhagen", 1); // a zone with summer time, whatever the machine's own
    const OwnHome home;
    testing::InitGoogleTest(&argc, argv);
    QApplication app(argc, argv);
    app.setQuitOnLastWindowClosed(false);
    theme::setReducedMotion(true); // what is about to be clicked stands still
    return RUN_ALL_TESTS();
}
