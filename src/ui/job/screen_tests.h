#pragma once

#include "ui/kit/element.h"
#include "ui/kit/layer.h"
#include "util/task.h"

// Tests of the screen that the program is shown on. They fill it.

// Plain colours, on which dead pixels and stains show; then asks how it looked.
Task<> testColors(QString jobId);
// A grid whose every cell has to be touched.
Task<> testTouch(QString jobId);

// The pages alone.
Element colorTest(LeaveWith<bool> leave);
Element touchTest(LeaveWith<bool> leave);
