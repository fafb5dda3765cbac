#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// What the device dialog is opened for.
struct DeviceRequest {
    QString deviceId = {};   // of the one to edit; empty for a new one
    QString customerId = {}; // the owner of a new one; asked for when empty
};

// Registers or edits a device. The dialog saves by itself. Gives the id of the saved device, none when it was
// left.
Task<std::optional<QString>> showDeviceDialog(DeviceRequest request);
