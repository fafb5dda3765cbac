#pragma once

#include "util/task.h"

#include <QString>
#include <functional>

// On a computer that numbers its papers provisionally: waits a few seconds for the main computer's number.
// False when it doesn't come. `number` gives the present one.
Task<bool> realNumberCame(std::function<QString()> number);
