#pragma once

#include "models/check_result.h"
#include "ui/kit/element.h"

// Sets the outcome of one check.
Element statusToggle(CheckStatus current, std::function<void(CheckStatus)> change);
