#pragma once

#include "ui/kit/element.h"

// Stands in the place of the whole program on a computer of the shop that lacks the shop's data, until that
// comes from the main computer.
Element awaitedShop();
