#pragma once

#include "models/job.h"

// What the shop itself should know of a job's money.

struct Margin {
    double cost = 0, amount = 0;
    std::optional<double> percent = {}; // of what the customer pays without tax, if that is anything
    bool isLow = false;                 // below what the shop wants
};
// None for a job without costs.
std::optional<Margin> marginOf(const Job& job, const AppSettings& settings);

double netPriceOf(const Job& job, const LineItem& line, const AppSettings& settings); // for one, without tax
// Whether a line is sold for less than it cost.
bool isBelowCost(const Job& job, const LineItem& line, const AppSettings& settings);
