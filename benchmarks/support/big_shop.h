#pragma once

#include "models/customer.h"
#include "models/device.h"
#include "models/fields.h"
#include "models/job.h"
#include "models/sale.h"

// The lists that grow with a shop's years.
struct BigShop {
    Records<Customer> customers;
    Records<Device> devices;
    Records<Job> jobs;
    Records<Sale> sales;
};

// The same shop each time: by default about 100 MB as a data file.
BigShop makeBigShop(int jobs = 20'000, int customers = 10'000);

std::string dataFileOf(const BigShop& shop);
BigShop readBigShop(std::string_view dataFile);
