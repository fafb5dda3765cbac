#pragma once

#include "util/task.h"

#include <QString>

// Everything that the shop knows of one device. Ends when the page is closed.
Task<> showDevicePage(QString deviceId);
