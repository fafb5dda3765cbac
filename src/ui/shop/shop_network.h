#pragma once

#include "ui/kit/element.h"
#include "util/task.h"

#include <functional>

// Doors, as those to other screens, to what connects the shop's computers.

extern std::function<Element()> shopNetworkPanel; // of the settings
extern std::function<Task<>()> joinMyShop;        // takes this computer into a shop that exists already
