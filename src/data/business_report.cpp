#include "data/business_report.h"

#include <algorithm>
#include <numeric>

namespace {

double sumOf(const QList<TaxLine>& lines, double TaxLine::*amount) {
    double sum = 0;
    for (const TaxLine& line : lines) sum += line.*amount;
    return sum;
}

template <class Row> QList<Row> byNet(QList<Row> rows) {
    std::ranges::stable_sort(rows, std::greater(), &Row::net);
    return rows;
}

QList<RankedRow> topOf(const QMap<QString, RankedRow>& rows) {
    constexpr qsizetype most = 10;
    return byNet(rows.values()).first(std::min(rows.size(), most));
}

} // namespace

double BusinessReport::net() const { return sumOf(salesByRate, &TaxLine::net); }
double BusinessReport::tax() const { return sumOf(salesByRate, &TaxLine::tax); }
double BusinessReport::gross() const { return sumOf(salesByRate, &TaxLine::gross); }
double BusinessReport::purchasesNet() const { return sumOf(purchasesByRate, &TaxLine::net); }
double BusinessReport::purchaseTax() const { return sumOf(purchasesByRate, &TaxLine::tax); }
double BusinessReport::purchasesGross() const { return sumOf(purchasesByRate, &TaxLine::gross); }

double BusinessReport::received() const {
    double sum = 0;
    for (const auto& [method, amount] : receivedByMethod) sum += amount;
    return sum;
}

QList<RankedRow> BusinessReport::topRepairs() const { return topOf(repairsByTitle); }
QList<RankedRow> BusinessReport::topItems() const { return topOf(itemsByKey); }

QList<TechStat> BusinessReport::technicians() const {
    QList<TechStat> rows;
    for (const auto& [name, stat] : techByName) rows << stat;
    return byNet(rows);
}

std::optional<double> BusinessReport::avgTurnaroundDays() const {
    if (turnaroundDays.isEmpty()) return {};
    return std::accumulate(turnaroundDays.begin(), turnaroundDays.end(), 0.0) / double(turnaroundDays.size());
}

std::optional<double> BusinessReport::medianTurnaroundDays() const {
    if (turnaroundDays.isEmpty()) return {};
    QList<double> days = turnaroundDays;
    std::ranges::sort(days);
    return (days[(days.size() - 1) / 2] + days[days.size() / 2]) / 2;
}
