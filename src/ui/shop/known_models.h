#pragma once

#include "data/device_catalog.h"
#include "ui/kit/suggesting.h"
#include "ui/shared/form.h"

// What the catalog knows that could be meant, for a model field.
std::vector<Suggestion> knownModels(const QString& typed, std::function<void(const CatalogDevice&)> choose);

// For whoever types a known model to its end and chooses no suggestion: its type and system are known too.
template <class R> void takeTypedModel(Form<R>& form) {
    const auto known = DeviceCatalog::named(form->brand, form->model);
    if (!known) return;
    form.set(&R::type, known->type);
    form.set(&R::os, known->os);
}
