#pragma once

#include "util/task.h"

// Questions about the shop in plain words, answered by the assistant. Ends when the dialog is closed.
Task<> showAskDialog();
