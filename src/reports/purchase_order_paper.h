#pragma once

#include "models/purchase_order.h"
#include "reports/issuer.h"

// What the shop sends to a supplier, in the language of its screens.
QByteArray buildPurchaseOrder(const PurchaseOrder& order, const Issuer& issuer);
