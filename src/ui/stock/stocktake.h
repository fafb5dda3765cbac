#pragma once

#include "util/task.h"

// Counts the parts on the shelf: what is typed or scanned takes the place of their stock in one step.
Task<> showStocktake();
