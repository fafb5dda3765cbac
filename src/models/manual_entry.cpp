#include "models/manual_entry.h"

#include "models/device.h"
#include "models/fields.h"

#include <QRegularExpression>

namespace {

QString normal(const QString& name) {
    static const QRegularExpression others("[^a-z0-9+]");
    return name.toLower().replace(others, " ").simplified();
}

} // namespace

QString ManualEntry::scope() const { return brandAndModel(brand, model); }

// A manual for the iPhone 12 fits an iPhone 12 Pro and the other way round, but one for the iPhone 1 fits
// neither.
bool ManualEntry::matches(const QString& deviceBrand, const QString& deviceModel) const {
    const QString ourBrand = normal(brand), ourModel = normal(model), theirModel = normal(deviceModel);
    if (!ourBrand.isEmpty() && ourBrand != normal(deviceBrand)) return false;
    if (ourModel.isEmpty() || theirModel == ourModel) return true;
    return theirModel.startsWith(ourModel + " ") || ourModel.startsWith(theirModel + " ");
}

template <class V> void ManualEntry::fields(V& v) {
    v("id", id, strictType);
    v("title", title);
    v("brand", brand);
    v("model", model);
    v("file", file, strictType, writtenWhenSet);
    v("url", url);
    v("addedAt", addedAt);
}
QUELMO_FIELDS(ManualEntry)
