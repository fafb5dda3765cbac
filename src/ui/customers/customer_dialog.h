#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// Edits a customer, or takes in a new one when no id is given. The dialog saves by itself. Gives the id of
// the customer that was saved, or of the one that was there already and chosen instead; none when it was
// left.
Task<std::optional<QString>> showCustomerDialog(QString customerId = {});
