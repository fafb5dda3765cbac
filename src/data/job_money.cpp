#include "data/job_money.h"
#include "models/settings.h"
#include "util/money.h"

static double costOf(const Job& job) {
    double cost = 0;
    for (const LineItem& line : job.lineItems) cost += line.qty * line.unitCost;
    return cost;
}

std::optional<Margin> marginOf(const Job& job, const AppSettings& settings) {
    const double cost = costOf(job), net = job.totals(settings).net;
    if (!(cost > 0)) return {};
    Margin margin{.cost = cost, .amount = net - cost};
    if (net > 0) margin.percent = (net - cost) / net * 100;
    margin.isLow =
        settings.minMarginPercent > 0 && margin.percent && *margin.percent < settings.minMarginPercent;
    return margin;
}

double netPriceOf(const Job& job, const LineItem& line, const AppSettings& settings) {
    return Totals::of(job.pricesIncludeTax.value_or(settings.pricesIncludeTax), line.unitPrice,
                      job.taxRate.value_or(settings.taxRate))
        .net;
}

bool isBelowCost(const Job& job, const LineItem& line, const AppSettings& settings) {
    return line.unitCost > 0 && netPriceOf(job, line, settings) < line.unitCost - moneyTolerance;
}
