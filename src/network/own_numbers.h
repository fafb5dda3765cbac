#pragma once

#include "network/linked_shop.h"
#include "network/network_files.h"

// Whether documents still wait for the number that their main computer would have given them.
bool hasProvisionalNumbers(const ShopData& shop);

// Gives them real ones, from this computer's own series: it works alone now, and nobody else will.
Task<> numberOwnDocuments(LinkedShop& shop, NetworkFiles& files, std::string deviceId);
