#pragma once

#include "ui/kit/element.h"
#include "ui/shop/open.h"

// The manuals, schematics and boards of a device, and pages on the web that help with it.
Element manualsPanel(const BenchFor& about);
