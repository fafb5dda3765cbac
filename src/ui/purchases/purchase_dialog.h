#pragma once

#include "util/task.h"

#include <QString>

// Books what the shop bought, or opens one that is booked. With `readFirst` it begins with choosing a
// receipt, which is then read.
Task<> showPurchaseDialog(QString purchaseId = {}, bool readFirst = false);
