#pragma once

#include "models/manual_entry.h"
#include "ui/shop/open.h"

// Opens a manual of the library: a link in the browser, a PDF or a board in the program, anything else in the
// system's program for it.
Task<> showManual(QString manualId, BenchFor about);
