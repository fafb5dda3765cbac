#include "data/job_warnings.h"
#include "data/job_money.h"
#include "models/format.h"
#include "util/money.h"

#include <cmath>

std::optional<double> depositFor(const Job& job, const AppSettings& settings) {
    if (settings.depositAbove <= 0 || settings.depositPercent <= 0) return {};
    if (!isOpen(job.status) || job.invoiceNumber || job.paid() > moneyTolerance) return {};
    const double gross = job.totals(settings).gross;
    if (gross < settings.depositAbove) return {};
    const double deposit = std::round(gross * settings.depositPercent / 100);
    return deposit > 0 ? std::optional(deposit) : std::nullopt;
}

static void warnOfWarranty(std::vector<JobWarning>& all, const Job& job, const AppStore& shop) {
    const Ref<Job> earlier = job.warrantyOfJobId ? shop.job(*job.warrantyOfJobId) : nullptr;
    if (!earlier || !isOpen(job.status)) return;
    const auto until = shop.warrantyEnd(earlier);
    const QString text =
        until
            ? tr("Possible warranty return: {job} was collected {date}, warranty until {until}.",
                 {{"job", earlier->number},
                  {"date", fmtDate(*earlier->completedAt)},
                  {"until", fmtDate(*until)}})
            : tr("Possible warranty return: this device was repaired on {job}.", {{"job", earlier->number}});
    all.push_back({WarningKind::warrantyReturn, text, earlier->id});
}

static void warnOfPrices(std::vector<JobWarning>& all, const Job& job, const AppSettings& settings) {
    for (const LineItem& line : job.lineItems)
        if (isBelowCost(job, line, settings))
            all.push_back(
                {WarningKind::belowCost, tr("{item} is priced below cost: {price} before {tax}, cost {cost}.",
                                            {{"item", line.description},
                                             {"price", fmtMoney(netPriceOf(job, line, settings))},
                                             {"tax", settings.taxLabel()},
                                             {"cost", fmtMoney(line.unitCost)}})});
    if (const auto margin = marginOf(job, settings); margin && margin->isLow)
        all.push_back(
            {WarningKind::lowMargin, tr("Margin is {percent}%, below your minimum of {min}%.",
                                        {{"percent", QString::number(std::round(*margin->percent), 'f', 0)},
                                         {"min", fmtNum(settings.minMarginPercent)}})});
}

std::vector<JobWarning> jobWarnings(const Job& job, const AppStore& shop) {
    std::vector<JobWarning> all;
    warnOfWarranty(all, job, shop);
    warnOfPrices(all, job, shop.settings);
    if (const auto deposit = depositFor(job, shop.settings))
        all.push_back(
            {WarningKind::deposit,
             tr("Ask for a deposit of {amount} before ordering parts (jobs from {limit}).",
                {{"amount", fmtMoney(*deposit)}, {"limit", fmtMoney(shop.settings.depositAbove)}})});
    return all;
}
