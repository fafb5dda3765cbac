#pragma once

#include "models/price_item.h"
#include "reports/issuer.h"
#include "reports/paper/pdf.h"

paper::PageFormat priceTagFormat(const AppSettings& settings);
// A label for each item, for the shelf.
QByteArray buildPriceTags(const QList<PriceItem>& items, const Issuer& issuer);
