#pragma once

#include "util/task.h"

#include <QString>

// Asks what arrived of an order and books it. True when something was booked.
Task<bool> receiveGoods(QString orderId);
