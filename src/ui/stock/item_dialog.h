#pragma once

#include "util/task.h"

#include <QString>
#include <optional>

// Edits an article of the price list, or takes in a new one when no id is given. Gives the id of what was
// saved.
Task<std::optional<QString>> showPriceItemDialog(QString itemId = {});
