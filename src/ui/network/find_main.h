#pragma once

#include "ui/kit/layer.h"

// Tells this computer where its shop's main computer is now, by the code that stands there.
Element findMainAgain(Leave found);
