#include "models/used_device.h"

#include "models/fields.h"
#include "models/settings.h"
#include "util/money.h"

double UsedDevice::marginVat(double received, double taxRate) const {
    const double margin = received - price;
    if (margin <= 0) return 0;
    return roundToCents(margin * taxRate / (100 + taxRate));
}

template <class V> void UsedDevice::fields(V& v) {
    v("id", id, keptWhenEmpty);
    v("sellerId", sellerId);
    v("deviceId", deviceId);
    v("price", price);
    v("method", method);
    v("idDocument", idDocument);
    v("signature", signature, writtenWhenSet);
    v("purchaseId", purchaseId, writtenWhenSet);
    v("askingPrice", askingPrice, writtenWhenSet);
    v("saleId", saleId, writtenWhenSet);
    v("soldPrice", soldPrice, writtenWhenSet);
    v("soldAt", soldAt, writtenWhenSet);
    v("returnedSales", returnedSales, writtenWhenSet);
    v("by", by, writtenWhenSet);
    v("boughtAt", boughtAt);
}
QUELMO_FIELDS(UsedDevice)
