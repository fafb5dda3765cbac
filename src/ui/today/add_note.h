#pragma once

#include "util/task.h"
#include "util/time.h"

// Asks what needs doing today, and when.
Task<> addNote(Time now);
