#pragma once

#include "ui/kit/element.h"
#include "util/task.h"

#include <functional>

// Doors, as those to other screens, to what connects the shop's computers.

extern std::function<Element()> shopNetworkPanel; // of the settings
extern std::function<Task<>()> joinMyShop;        // takes this computer into a shop that exists already

// Restoring, erasing and taking the sample away concern every computer of the shop, so they are done at the
// main one. On any other, a short message has said so.
bool isMainComputer();
