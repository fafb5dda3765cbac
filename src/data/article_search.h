#pragma once

#include "data/store.h"

// Finds what the counter sells by what somebody types, while they type.
class ArticleSearch {
public:
    explicit ArticleSearch(const AppStore& shop)
        : shop(shop) {}

    struct Found {
        Records<PriceItem> first; // parts before services, each by name
        int count = 0;            // with those that were left out
    };
    Found find(const QString& typed, int atMost) const;
    // The one with this code, else the only one that matches.
    Ref<PriceItem> theOne(const QString& typed) const;

private:
    const AppStore& shop;
};
