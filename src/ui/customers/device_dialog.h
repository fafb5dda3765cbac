#pragma once

#include "ui/shop/open.h"

// Registers or edits a device. The dialog saves by itself. Gives the id of the saved device, none when it was
// left.
Task<std::optional<QString>> showDeviceDialog(DeviceRequest request);
