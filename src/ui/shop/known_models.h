#pragma once

#include "data/device_catalog.h"
#include "ui/kit/suggesting.h"
#include "ui/shared/form.h"

// What the catalog knows that could be meant, for a model field.
std::vector<Suggestion> knownModels(const QString& typed, std::function<void(const CatalogDevice&)> choose);

// For whoever types a known model to its end and chooses no suggestion: its type and system are known too. A
// type that was chosen stays: "iPhone 13 dock" is no phone.
template <class R> void takeTypedModel(Form<R>& form, bool typeIsChosen) {
    const auto known = DeviceCatalog::named(form->brand, form->model);
    if (known && (!typeIsChosen || known->type == form->type)) {
        form.set(&R::type, known->type);
        form.set(&R::os, known->os);
        return;
    }
    const QString brand = form->brand.trimmed().toLower(), apple = "apple";
    if (form->os == DeviceOs::ios && !apple.startsWith(brand)) form.set(&R::os, usualOs(form->type));
    if (form->os == DeviceOs::android && brand == apple) form.set(&R::os, DeviceOs::ios);
}
