#pragma once

#include "ui/kit/element.h"

// The second-hand devices that the shop bought in: those in stock, and what the others brought.
Element usedDevicesView();
