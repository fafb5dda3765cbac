#pragma once

#include "util/task.h"

// Invites another computer; the first one makes this computer the main one.
Task<> addDevice();
