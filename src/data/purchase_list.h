#pragma once

#include "data/business_report.h"
#include "data/store.h"

// The purchases of a period that hold what was typed, newest first, and what they come to in the shop's
// currency.
struct PurchaseList {
    Records<Purchase> purchases;
    double net = 0, tax = 0, gross = 0;
};
PurchaseList purchaseList(const AppStore& shop, std::optional<TimeRange> period, const QString& typed);

int openOrders(const ShopData& shop);
bool isOpen(OrderStatus status); // something may still come

// Units still to come, by the article's id.
QHash<QString, int> unitsOnOrder(const ShopData& shop);
// How many to order of an article that runs low.
int suggestedQty(const PriceItem& item, int onOrder);
int itemsToOrder(const ShopData& shop);
