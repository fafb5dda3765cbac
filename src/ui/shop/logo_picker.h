#pragma once

#include "ui/kit/element.h"

// Shows the shop's logo, takes a new one from a file, and removes it. Changes are stored at once.
Element logoPicker();
