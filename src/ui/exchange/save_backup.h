#pragma once

#include "util/task.h"

// Saves a backup into the backups folder and shows it there.
Task<> saveBackup();
