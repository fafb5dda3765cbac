#pragma once

#include "ui/kit/box.h"

// One less and one more of something, in one frame. A way that isn't open now has no action.
struct StepperParts {
    QString fewer, more; // what the buttons are called
    Action less, add;
};
Element stepper(StepperParts parts);
