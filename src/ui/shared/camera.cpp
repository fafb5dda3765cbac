/*
 * Opens the camera through a function that can be replaced and loads the device library on first
 * use, and draws a picture so that it fills its place.
 */
#include "ui/shared/camera.h"
#include "ui/kit/drawing.h"
#include "ui/shared/camera_device.h"

#include <QCoreApplication>
#include <QDebug>
#include <QLibrary>
#include <QTimer>

namespace {

struct Seen {
    QImage image;
    bool operator==(const Seen& other) const { return image.cacheKey() == other.image.cacheKey(); }
    void paint(QPainter& painter, const QRectF& in) const {
        painter.fillRect(in, Qt::black);
        if (image.isNull()) return;
        // The largest centred part with the shape of the place: for a square place, a 640×480
        // picture gives 480×480 from x = 80.
        QRectF part(QPointF(), in.size().scaled(image.size(), Qt::KeepAspectRatio));
        part.moveCenter(QRectF(image.rect()).center());
        painter.drawImage(in, image, part);
    }
};

} // namespace

std::function<std::unique_ptr<Camera>(CameraUser)> openCamera = [](CameraUser user) {
    static QLibrary library(QCoreApplication::applicationDirPath() + '/' + cameraLibrary);
    const auto open = reinterpret_cast<OpenDevice*>(library.resolve("openCameraDevice"));
    if (open) return std::unique_ptr<Camera>(open(std::move(user)));
    qWarning().noquote() << "camera:" << library.errorString();
    // Waits for the event loop, as CameraUser promises. The caller meanwhile gets a Camera that
    // does nothing instead of null.
    QTimer::singleShot(0, qApp, [user] { user.failed(std::make_exception_ptr(CameraUnavailable())); });
    return std::make_unique<Camera>();
};

Element cameraPicture(const QImage& image) { return drawing(Seen{image}); }
