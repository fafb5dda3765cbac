#pragma once

#include "ui/kit/element.h"
#include "util/time.h"

// The hours that everybody worked from one time until before another, with the shifts that make them up.
Element hoursPanel(Time from, Time to);
