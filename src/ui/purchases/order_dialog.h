#pragma once

#include "util/task.h"

#include <QString>

// Opens an order to a supplier, or begins a new one: to fill, print, send and follow until its goods are
// here.
Task<> showOrderDialog(QString orderId = {});
