#pragma once

#include "ui/kit/element.h"

// Clocks the person who works here in and out. Nothing while the shop keeps no hours; build it again when the
// store changes.
Element clockButton(bool toolbar);
