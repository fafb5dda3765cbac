#pragma once

#include "ui/shared/camera.h"

// The part that knows the system's cameras is a library of its own. It is loaded for the first picture: what
// it needs takes the program a tenth of its time to start.
constexpr char cameraLibrary[] = "quelmo_camera";
using OpenDevice = Camera*(CameraUser&&);
extern "C" __attribute__((visibility("default"))) OpenDevice openCameraDevice;
