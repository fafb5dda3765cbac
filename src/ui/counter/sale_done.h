#pragma once

#include "util/task.h"

#include <QString>

// What was paid and the change to give, with the receipt to print or share.
Task<> showSaleDoneDialog(QString saleId);
