#pragma once

#include "util/task.h"

// What the shop wants to take in a month.
Task<> showGoalDialog();
