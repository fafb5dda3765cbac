#pragma once

#include "data/store.h"

// Finds articles of the price list by what somebody types, while they type, also among tens of thousands.
class ArticleSearch {
public:
    explicit ArticleSearch(const AppStore& shop)
        : shop(shop) {}

    struct Found {
        Records<PriceItem> first; // parts before services, each by name
        int count = 0;            // with those that were left out
    };
    Found find(const QString& typed, int atMost);
    // The one with this code, else the only one that matches.
    Ref<PriceItem> theOne(const QString& typed);

private:
    struct Entry {
        Ref<PriceItem> item; // as it was read
        QString name, text;  // in lower case
    };
    void renew();

    const AppStore& shop;
    std::vector<Entry> entries; // in the order of the store's list
    std::vector<size_t> order;
};
