#pragma once

#include "data/store.h"

// The shop's ways to pay with money. Credit and gift cards pay only where somebody's balance drops.
inline QStringList moneyMethods() {
    QStringList methods = store->settings.paymentMethods;
    methods.removeIf([](const QString& method) { return store->isVoucherMethod(method); });
    return methods;
}
