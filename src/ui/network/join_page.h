#pragma once

#include "util/task.h"

// Takes this computer into a shop that exists already.
Task<> showJoinPage();
