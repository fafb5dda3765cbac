#pragma once

#include "util/task.h"

#include <QString>

// Asks which of a customer's jobs go on one invoice, issues it and shows it ready to print.
Task<> billTogether(QString customerId);
