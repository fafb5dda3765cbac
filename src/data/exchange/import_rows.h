#pragma once

#include "data/exchange/columns.h"
#include "data/exchange/table.h"
#include "models/customer.h"
#include "models/price_item.h"
#include "models/records.h"

#include <optional>

// Makes the records that an import adds. Rows that the shop knows already are left out, and so are those that
// come twice. For work in the background, on copies.

struct ImportResult {
    Records<Customer> customers;
    int duplicates = 0;
    int skipped = 0; // without a name
};
ImportResult buildCustomers(Table table, const QList<CustomerField>& mapping, const Records<Customer>& known,
                            bool hasHeader);

struct StockImport {
    Records<PriceItem> items;
    int duplicates = 0;
    int skipped = 0; // without a name
};
StockImport stockFromRows(Table table, const QList<StockField>& mapping, const Records<PriceItem>& known,
                          bool hasHeader);

// The amount in a cell, with a currency or a minus before or after it; none without a digit.
std::optional<double> parseAmount(const QString& cell);
