#pragma once

#include "data/device_catalog.h"
#include "ui/kit/suggesting.h"

// What the catalog knows that could be meant, for a model field.
std::vector<Suggestion> knownModels(const QString& typed, std::function<void(const CatalogDevice&)> choose);
