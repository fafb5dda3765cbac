#pragma once

#include "data/shop_data.h"
#include "models/ordered_map.h"

#include <QStringList>

class AppStore;

// All of the shop's business as CSV files, for an accountant or another program.

// A copy of the shop in the order in which the files have it, to be written in the background.
ShopData shopForSpreadsheets(const AppStore& store);

// The nine files' names and texts.
OrderedMap<QString> buildSpreadsheets(const ShopData& shop);
// Writes them into a new folder in the given one, and returns their paths.
QStringList writeSpreadsheets(const ShopData& shop, const QString& folder);

// The first rows of the two lists that can be imported again.
QStringList customerTitles();
constexpr int customerRegistration = 3; // the column that each country calls otherwise
QStringList priceListTitles();
constexpr int priceListStock = 5;
