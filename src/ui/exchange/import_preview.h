#pragma once

#include "data/exchange/import_rows.h"
#include "ui/kit/element.h"
#include "ui/shop/open.h"

// What an import adds.
struct ImportOutcome {
    ImportTarget target;
    ImportResult customers = {};
    StockImport stock = {};

    bool isStock() const { return target == ImportTarget::stock; }
    int count() const { return int(isStock() ? stock.items.size() : customers.customers.size()); }
    int duplicates() const { return isStock() ? stock.duplicates : customers.duplicates; }
    int withoutName() const { return isStock() ? stock.skipped : customers.skipped; }
};

// How many records there are, and the first of them.
Element importPreview(const ImportOutcome& outcome, const QString& warning);
