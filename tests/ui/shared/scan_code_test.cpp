#include "models/code_dots.h"
#include "support/user.h"
#include "support/wait.h"
#include "ui/kit/text.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shared/camera.h"
#include "ui/shared/camera_device.h"
#include "ui/shared/scan_code.h"

#include <gtest/gtest.h>

#include <QLibrary>
#include <QPainter>
#include <QTimer>

namespace {

// A label that lies a little askew on a grey desk.
QImage labelWith(const QString& text, CodeKind kind) {
    const CodeDots dots = codeDots(kind, text);
    QImage code(dots.width, dots.height, QImage::Format_RGB32);
    for (int y = 0; y < dots.height; ++y)
        for (int x = 0; x < dots.width; ++x) code.setPixel(x, y, dots.isDark(x, y) ? 0xFF202020 : 0xFFF0F0E8);
    const int side = 200 / dots.width * dots.width;
    QImage desk(1280, 720, QImage::Format_RGB32);
    desk.fill(0xFF807060);
    QPainter painter(&desk);
    painter.translate(640, 300);
    painter.rotate(7);
    painter.fillRect(-120, -120, 240, 240, 0xFFF0F0E8);
    painter.drawImage(QRect(-side / 2, -side / 2, side, side), code);
    return desk;
}

// Shows the same picture as long as it is on.
struct TestCamera : Camera {
    TestCamera(CameraUser user, QImage picture) {
        QObject::connect(&tick, &QTimer::timeout, [=] {
            const auto tell = user;
            if (picture.isNull())
                tell.failed(std::make_exception_ptr(CameraDenied()));
            else
                tell.seen(picture);
        });
        tick.start(10);
    }
    QTimer tick;
};

struct Scanner : testing::Test {
    ~Scanner() override { openCamera = system; }
    void see(const QImage& picture) {
        openCamera = [picture](CameraUser who) {
            return std::make_unique<TestCamera>(std::move(who), picture);
        };
    }
    const decltype(openCamera) system = openCamera;
    Window window{text("Jobs")};
    User user{window};
};

} // namespace

TEST_F(Scanner, ReadsTheCodesOfLabelsAndProducts) {
    see(labelWith(" QM-2026-0148 ", CodeKind::qr));
    EXPECT_EQ(finished(scanCode()), "QM-2026-0148");
    see(labelWith("5901234123457", CodeKind::ean13));
    EXPECT_EQ(finished(scanCode()), "5901234123457");
}

TEST_F(Scanner, GoesOnLookingUntilItIsLeft) {
    see(labelWith("  ", CodeKind::qr));
    const auto code = scanCode({.title = "Scan the join code"});
    user.waitToSee("Scan the join code");
    eventually([&] { return code.isReady(); }, 200);
    EXPECT_FALSE(code.isReady());
    user.click("Close");
    user.waitFor([&] { return code.isReady(); });
}

TEST_F(Scanner, SaysWhenThereIsNoCamera) {
    see({});
    const auto code = scanCode();
    user.waitToSee("The camera is not available. Allow camera access for Quelmo in system settings.");
    user.click("Cancel");
    user.waitFor([&] { return code.isReady(); });
}

TEST(Camera, itsLibraryLiesBesideTheProgram) {
    QLibrary library(QCoreApplication::applicationDirPath() + '/' + cameraLibrary);
    library.setLoadHints(QLibrary::ResolveAllSymbolsHint);
    EXPECT_TRUE(library.resolve("openCameraDevice")) << library.errorString().toStdString();
}
