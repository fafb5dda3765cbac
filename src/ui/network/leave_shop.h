#pragma once

#include "ui/kit/element.h"

// For a device whose main computer is gone for good: a button that takes it out of the shop's network after a
// question. None while the main computer answers, or may answer in a moment.
std::optional<Element> leaveShopButton();
