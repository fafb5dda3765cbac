#pragma once

#include "models/price_item.h"
#include "models/records.h"

// Questions about the price list that stay quick with many thousand articles.

// What the parts on the shelf have cost; what is owed to the shelf doesn't count.
double stockValue(const Records<PriceItem>& priceList);

// Whether an article was scanned into a field for a number: nobody counts or pays billions.
class AppStore;
bool isArticleCode(const AppStore& shop, const QString& typed);

// Finds articles while somebody types. It keeps their lower-case texts and their order, and renews those of
// the records that were replaced since.
class PriceSearch {
public:
    enum class In { nameAndSku, supplierToo, barcodeToo, all }; // each also looks at what those before it do

    // Services before parts, each by name. An empty text finds all.
    Records<PriceItem> find(const Records<PriceItem>& priceList, const QString& typed, In in = In::all);

private:
    struct Entry {
        Ref<PriceItem> item; // as it was read
        QString name, texts;
        std::array<qsizetype, 4> ends{}; // of the texts that each kind of search looks at
    };
    void renew(const Records<PriceItem>& priceList);

    std::vector<Entry> entries; // in the order of the list
    std::vector<size_t> order;  // their places, as they are shown
};

// The one for the shop's price list: whoever searches first makes it ready for every screen.
PriceSearch& priceSearch();
