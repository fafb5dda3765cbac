#include "data/breakdowns.h"
#include "data/job_names.h"
#include "data/store.h"
#include "data/takings.h"
#include "util/money.h"

#include <algorithm>

namespace {

class Rows {
public:
    // Labels that differ in case or blanks alone are one row, shown as it was first written.
    void add(const QString& text, double amount, double count = 1) {
        const QString trimmed = text.trimmed(), label = trimmed.isEmpty() ? tr("Other") : trimmed;
        const QString key = label.toLower();
        if (!places.contains(key)) {
            places[key] = rows.size();
            rows.append({.label = label});
        }
        BreakdownRow& row = rows[places.value(key)];
        row.count += count;
        addMoney(row.total, amount);
    }

    QList<BreakdownRow> by(Measure measure) {
        std::ranges::stable_sort(rows, std::greater(),
                                 [=](const BreakdownRow& row) { return row.value(measure); });
        return std::move(rows);
    }

private:
    QList<BreakdownRow> rows;
    QHash<QString, qsizetype> places;
};

QString labelFor(const AppStore& shop, const Job& job, BreakdownBy by) {
    if (by == BreakdownBy::technician) return technicianName(job);
    if (by == BreakdownBy::repair) return trLabel(repairName(job));
    if (by == BreakdownBy::customer) return customerName(shop, job);
    if (by == BreakdownBy::deviceType) {
        const Ref<Device> device = shop.device(job.deviceId);
        return labelOf(device ? device->type : DeviceType::other);
    }
    const Ref<Customer> customer = shop.customer(job.customerId);
    return labelOf(customer ? customer->kind : CustomerKind::private_);
}

} // namespace

double BreakdownRow::value(Measure measure) const {
    if (measure == Measure::count) return count;
    if (measure == Measure::average) return count == 0 ? 0 : total / count;
    return total;
}

QList<BreakdownRow> breakdown(const AppStore& shop, Time from, Time to, BreakdownBy by, Measure sortBy) {
    const auto within = [=](std::optional<Time> at) { return at && *at >= from && *at < to; };
    Rows rows;
    if (by == BreakdownBy::paymentMethod) {
        eachMoneyMove(shop, from, to, [&](const MoneyMove& money) {
            const bool back = money.source == MoneyMove::refund || money.source == MoneyMove::voidedSale;
            rows.add(money.method, money.amount, back ? 0 : 1);
        });
    } else if (by == BreakdownBy::expenseCategory || by == BreakdownBy::supplier) {
        for (const Ref<Purchase>& purchase : shop.purchases)
            if (within(purchase->date))
                rows.add(by == BreakdownBy::supplier ? purchase->supplier : labelOf(purchase->category),
                         purchase->local().net);
    } else {
        for (const Ref<Job>& job : shop.jobs)
            if (within(job->soldAt())) rows.add(labelFor(shop, *job, by), job->totals(shop.settings).net);
    }
    return rows.by(sortBy);
}

void saveView(AppSettings& settings, const SavedReportView& view) {
    settings.reportViews.removeIf([&](const SavedReportView& other) { return other.name == view.name; });
    settings.reportViews.append(view);
}
