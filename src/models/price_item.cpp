#include "models/price_item.h"

#include "models/fields.h"

#include <cmath>
#include <limits>

int PriceItem::asStock(double pieces) {
    using Stock = std::numeric_limits<int>;
    return int(std::clamp<double>(std::round(pieces), Stock::min(), Stock::max()));
}

template <class V> void PriceItem::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("kind", kind);
    v("name", name);
    v("sku", sku);
    v("deviceType", deviceType, otherwise(DeviceType::other));
    v("price", price);
    v("cost", cost);
    v("trackStock", trackStock);
    v("stock", stock);
    v("minStock", minStock);
    v("supplier", supplier);
    v("notes", notes);
    v("barcode", barcode);
    v("location", location);
}
QUELMO_FIELDS(PriceItem)
