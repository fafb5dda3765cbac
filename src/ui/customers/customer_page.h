#pragma once

#include "util/task.h"

#include <QString>

// Everything that the shop knows of one customer. Ends when the page is closed.
Task<> showCustomerPage(QString customerId);
