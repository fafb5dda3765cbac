#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// Asks whose sale it is, or takes in a new customer. Gives the id.
Task<std::optional<QString>> chooseCustomer();
