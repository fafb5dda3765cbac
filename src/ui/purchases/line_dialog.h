#pragma once

#include "models/line_item.h"
#include "util/task.h"

// Edits a line of a purchase, or asks for a new one when there is none. Stores nothing.
Task<std::optional<LineItem>> editPurchaseLine(std::optional<LineItem> line, bool withTax);
