#include "ui/shared/camera_device.h"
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
                if (!reading && frame.isValid()) read(frame);
            },
            Qt::QueuedConnection);
        session.setCamera(camera.get());
        session.setVideoSink(&sink);
        camera->start();
    }
    // Pictures that come while one is being read are passed over.
    Task<> read(QVideoFrame frame) {
        reading = true;
        QImage image;
        try {
            image = co_await background.run([frame] { return frame.toImage(); });
        } catch (const Gone&) {
            co_return; // the camera was closed
        }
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

} // namespace

Camera* openCameraDevice(CameraUser&& user) { return new SystemCamera(std::move(user)); }
