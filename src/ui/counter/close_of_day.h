#pragma once

#include "util/task.h"

// Shows what came in and what the drawer should hold, takes the counted cash, and prints the day's report.
Task<> showCloseDay();
