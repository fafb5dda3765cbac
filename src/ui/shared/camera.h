#pragma once

#include <QImage>
#include <functional>
#include <memory>

// A camera that is on for as long as this stands.
class Camera {
public:
    virtual ~Camera() = default;
    virtual bool hasTorch() const { return false; }
    virtual void setTorch(bool /*on*/) {}
};

struct CameraUser {
    std::function<void(const QImage&)> seen; // each picture, as fast as the screen can take them
    std::function<void(const QString&)> failed;
};

// Switches on the camera that looks away from the screen, else the one that there is. Tests put pictures in
// its place.
extern std::function<std::unique_ptr<Camera>(CameraUser)> openCamera;
