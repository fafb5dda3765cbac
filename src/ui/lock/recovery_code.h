#pragma once

#include "util/task.h"

// Makes a new recovery code for the shop and shows it, this once.
Task<> recoveryCodeDialog();
