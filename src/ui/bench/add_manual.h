#pragma once

#include "ui/shop/open.h"

// Puts a file or a link into the shop's library of manuals, for a model, a brand or all devices.
Task<> showAddManual(QString deviceId, ManualKind kind);
