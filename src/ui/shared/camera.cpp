#include "ui/shared/camera.h"
#include "ui/kit/drawing.h"
#include "util/background.h"

#include <QCamera>
#include <QCameraDevice>
#include <QMediaCaptureSession>
#include <QMediaDevices>
#include <QTimer>
#include <QVideoFrame>
#include <QVideoSink>
#if QT_VERSION >= QT_VERSION_CHECK(6, 5, 0)
#include <QCoreApplication>
#include <QPermissions>
#endif

void startFlow(Task<> flow);

namespace {

QCameraDevice bestCamera() {
    for (const QCameraDevice& device : QMediaDevices::videoInputs())
        if (device.position() == QCameraDevice::BackFace) return device;
    return QMediaDevices::defaultVideoInput();
}

class SystemCamera : public Camera {
public:
    explicit SystemCamera(CameraUser user)
        : user(std::move(user)) {
        QTimer::singleShot(0, &home, [this] { askForAccess(); });
    }
    bool hasTorch() const override { return camera && camera->isTorchModeSupported(QCamera::TorchOn); }
    void setTorch(bool on) override {
        if (camera) camera->setTorchMode(on ? QCamera::TorchOn : QCamera::TorchOff);
    }

private:
    void askForAccess() {
#if QT_VERSION >= QT_VERSION_CHECK(6, 5, 0)
        qApp->requestPermission(QCameraPermission(), &home, [this](const QPermission& answer) {
            answer.status() == Qt::PermissionStatus::Granted
                ? start()
                : user.failed(std::make_exception_ptr(CameraDenied()));
        });
#else
        start();
#endif
    }
    void start() {
        const QCameraDevice device = bestCamera();
        if (device.isNull()) return user.failed(std::make_exception_ptr(CameraUnavailable()));
        camera = std::make_unique<QCamera>(device);
        QObject::connect(
            camera.get(), &QCamera::errorOccurred, &home,
            [this] { user.failed(std::make_exception_ptr(CameraUnavailable())); }, Qt::QueuedConnection);
        QObject::connect(
            &sink, &QVideoSink::videoFrameChanged, &home,
            [this](const QVideoFrame& frame) {
                if (!reading && frame.isValid()) startFlow(read(frame));
            },
            Qt::QueuedConnection);
        session.setCamera(camera.get());
        session.setVideoSink(&sink);
        camera->start();
    }
    // Pictures that come while one is being read are passed over.
    Task<> read(QVideoFrame frame) {
        reading = true;
        const QImage image = co_await background.run([frame] { return frame.toImage(); });
        reading = false;
        const auto tell = user.seen; // who sees it may close the camera
        if (!image.isNull()) tell(image);
    }

    CameraUser user;
    std::unique_ptr<QCamera> camera;
    QVideoSink sink;
    QMediaCaptureSession session;
    QObject home;
    bool reading = false;
    Background background{1};
};

struct Seen {
    QImage image;
    bool operator==(const Seen& other) const { return image.cacheKey() == other.image.cacheKey(); }
    void paint(QPainter& painter, const QRectF& in) const {
        painter.fillRect(in, Qt::black);
        if (image.isNull()) return;
        QRectF part(QPointF(), in.size().scaled(image.size(), Qt::KeepAspectRatio));
        part.moveCenter(QRectF(image.rect()).center());
        painter.drawImage(in, image, part);
    }
};

} // namespace

std::function<std::unique_ptr<Camera>(CameraUser)> openCamera = [](CameraUser user) {
    return std::make_unique<SystemCamera>(std::move(user));
};

Element cameraPicture(const QImage& image) { return drawing(Seen{image}); }
