#pragma once

#include "models/manual_entry.h"
#include "ui/kit/element.h"
#include "ui/shop/open.h"

// The manuals, schematics and boards of a device, and pages on the web that help with it.
Element manualsPanel(const BenchFor& about);
// One of them, to open and to delete.
Element manualRow(const ManualEntry& manual, const BenchFor& about);
