#pragma once

#include "util/task.h"

#include <QString>

// The bench of one job: what is measured on its board, and the manuals of its device.
Task<> showBench(QString jobId);
