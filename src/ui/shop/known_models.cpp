#include "ui/shop/known_models.h"
#include "ui/shared/looks.h"

std::vector<Suggestion> knownModels(const QString& typed, std::function<void(const CatalogDevice&)> choose) {
    std::vector<Suggestion> all;
    for (const CatalogDevice& known : DeviceCatalog::search(typed))
        all.push_back({deviceIcon(known.type), known.brand + ' ' + known.model, known.specs(),
                       [choose, known] { choose(known); }});
    return all;
}
