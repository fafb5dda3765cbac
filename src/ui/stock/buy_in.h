#pragma once

#include "util/task.h"

// Buys a device from its owner, who signs for it. Nothing is booked before that.
Task<> buyInDevice();
