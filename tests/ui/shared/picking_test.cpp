#include "support/user.h"
#include "support/wait.h"
#include "ui/kit/layout.h"
#include "ui/kit/window.h"
#include "ui/shared/camera.h"
#include "ui/shared/picking.h"
#include "util/errors.h"
#include "util/files.h"

#include <QTemporaryDir>
#include <QTimer>
#include <gtest/gtest.h>

TEST(Picking, photosComeInTheOrderChosenWithWhatTheyAre) {
    const QTemporaryDir folder;
    QStringList paths;
    const std::pair<const char*, QByteArray> files[]{{"b.HEIC", "....ftypheic"},
                                                     {"a.jpeg", "\xFF\xD8\xFF"},
                                                     {"c.png", "\x89PNG\r\n\x1A\n"},
                                                     {"d", "\xFF\xD8\xFF"}};
    for (const auto& [name, begin] : files) {
        paths << folder.filePath(name);
        writeFile(paths.last(), begin + name);
    }
    const auto system =
        std::exchange(askForFiles, [&](FileQuestion) -> Task<QStringList> { co_return QStringList(paths); });
    QStringList found;
    for (const Photo& photo : finished(pickPhotos(PhotoSource::files)))
        found << photo.bytes.mid(files[found.size()].second.size()) + '=' + photo.extension;
    EXPECT_EQ(found.join(' '), "b.HEIC=heic a.jpeg=jpg c.png=png d=jpg");

    writeFile(paths.last(), "Dear customer");
    EXPECT_EQ(finished(pickPhotos(PhotoSource::files)).size(), 3);
    paths = {paths.last()};
    EXPECT_THROW(finished(pickPhotos(PhotoSource::files)), ShownError);
    askForFiles = system;
}

TEST(Picking, theCameraGivesOnePictureOfASizeToKeep) {
    struct TestCamera : Camera {
        explicit TestCamera(CameraUser user) {
            QTimer::singleShot(0, &home, [=] {
                QImage image(4000, 3000, QImage::Format_RGB32);
                image.fill(Qt::red);
                user.seen(image);
            });
        }
        QObject home;
    };
    const auto system = std::exchange(
        openCamera, [](CameraUser user) { return std::make_unique<TestCamera>(std::move(user)); });
    Window window{space(1)};
    User user{window};
    QTimer::singleShot(0, [&] { user.click("Take photo"); });
    const QList<Photo> photos = finished(pickPhotos(PhotoSource::camera));
    openCamera = system;
    ASSERT_EQ(photos.size(), 1);
    EXPECT_EQ(QImage::fromData(photos[0].bytes, "JPEG").size(), QSize(1800, 1350));
}
