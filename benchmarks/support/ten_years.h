#pragma once

#include "data/shop_data.h"

// Ten years of a busy shop, up to today: 20,000 jobs, devices and articles, 30,000 sales, 5,000 purchases.
ShopDocument makeTenYears();
Records<PriceItem> manyArticles();     // its price list
void addSecondDevices(ShopData& shop); // one more for each customer

// Customers and jobs in it that have much of everything.
const Customer& busiestCustomer(const ShopData& shop); // with 300 jobs to be invoiced
const Job& longestJob(const ShopData& shop);           // 300 lines, 500 notes, a story of 4,000 letters
