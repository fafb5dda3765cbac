#pragma once

#include "data/shop_data.h"

// What is deleted, or loses its personal parts, with a customer: also jobs that others booked for one of the
// customer's devices.
Records<Job> jobsConcerning(const ShopData& shop, const QString& customerId);
