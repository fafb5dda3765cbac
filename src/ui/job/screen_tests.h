#pragma once

#include "util/task.h"

#include <QString>

// Tests of the screen that the program is shown on. They fill it.

// Plain colours, on which dead pixels and stains show; then asks how it looked.
Task<> testColors(QString jobId);
// A grid whose every cell has to be touched.
Task<> testTouch(QString jobId);
