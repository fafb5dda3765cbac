#pragma once

#include "ui/kit/element.h"

#include <QImage>
#include <exception>
#include <functional>
#include <memory>

// A camera that is on for as long as this stands.
class Camera {
public:
    virtual ~Camera() = default;
    virtual bool hasTorch() const { return false; }
    virtual void setTorch(bool /*on*/) {}
};

// The person or the system doesn't let the program use the camera.
struct CameraDenied : std::exception {
    const char* what() const noexcept override { return "camera access denied"; }
};
// There is no camera, or it can't be used now.
struct CameraUnavailable : std::exception {
    const char* what() const noexcept override { return "camera unavailable"; }
};

// Both are told later, never while the camera is being opened.
struct CameraUser {
    std::function<void(const QImage&)> seen; // each picture, as fast as it can be taken
    std::function<void(std::exception_ptr)> failed;
};

// Switches on the camera that looks away from the screen, else the one that there is. Tests put pictures in
// its place.
extern std::function<std::unique_ptr<Camera>(CameraUser)> openCamera;

// What a camera sees, filling its place.
Element cameraPicture(const QImage& image);
