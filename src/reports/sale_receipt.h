#pragma once

#include "models/customer.h"
#include "models/sale.h"
#include "reports/issuer.h"

#include <optional>

// The receipt of a counter sale, on the shop's receipt paper.
QByteArray buildSaleReceipt(const Sale& sale, const std::optional<Customer>& customer, const Issuer& issuer);
QString fileNameOf(const Sale& sale);
bool receiptAsksForReview(const Sale& sale);
