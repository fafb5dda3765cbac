#pragma once

#include "ui/kit/element.h"

// The person's disc in the toolbar, with its menu.
Element personMenu();
