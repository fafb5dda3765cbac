#pragma once

#include "ui/shop/open.h"

// Brings in another program's customers or stock, from a file or from cells that are pasted. Only adds: what
// the shop has already stays as it is.
Task<> showImportWizard(std::optional<ImportTarget> target);
