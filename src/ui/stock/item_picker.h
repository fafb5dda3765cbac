#pragma once

#include "models/device.h"
#include "util/task.h"

#include <optional>

// Asks for an entry of the price list; those for this kind of device come first.
Task<std::optional<QString>> showItemPicker(std::optional<DeviceType> wanted);
