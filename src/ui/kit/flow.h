#pragma once

#include "util/task.h"

// Runs a flow outside any view, which has a start() of its own. An error is shown as a short message.
void startFlow(Task<> flow);
