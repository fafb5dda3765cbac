#pragma once

#include "data/shop_data.h"

// A shop after many busy years, the same each time: by default about 100 MB as a data file.
ShopDocument makeBigShop(int jobs = 20'000, int customers = 10'000);
