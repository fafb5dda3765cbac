#pragma once

#include "util/task.h"

// Asks for a backup and puts it in the place of everything, after a safety copy.
Task<> restoreBackup();

// Erases what the shop has done, after a safety copy.
Task<> eraseAllData();
