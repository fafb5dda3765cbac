#pragma once

#include "models/enum_texts.h"
#include "models/ordered_map.h"
#include "models/purchase.h"

#include <QList>
#include <QMap>
#include <algorithm>
#include <functional>
#include <optional>

class AppStore;

// The periods that pages offer.
enum class ReportPeriod { thisMonth, lastMonth, thisQuarter, lastQuarter, thisYear, lastYear, custom };
constexpr auto textsOf(ReportPeriod) {
    return std::array{EnumText{"thisMonth", trLater("This month")},
                      EnumText{"lastMonth", trLater("Last month")},
                      EnumText{"thisQuarter", trLater("This quarter")},
                      EnumText{"lastQuarter", trLater("Last quarter")},
                      EnumText{"thisYear", trLater("This year")},
                      EnumText{"lastYear", trLater("Last year")},
                      EnumText{"custom", trLater("Custom")}};
}
// From the first midnight up to, but not including, the second.
struct TimeRange {
    Time from, to;
    bool operator==(const TimeRange&) const = default;
};
TimeRange rangeOf(ReportPeriod period, Time now); // custom, until somebody picks one: this year

// Sales or purchases at one rate of tax.
struct TaxLine {
    double rate = 0; // percent
    double net = 0, tax = 0, gross = 0;
    int count = 0; // documents
};

struct TechStat {
    QString name;
    int jobs = 0;
    double net = 0;
    double days = 0; // that the jobs took, together
};

struct RankedRow {
    QString name;
    double qty = 0;
    double net = 0;
};

struct CategoryCost {
    ExpenseCategory category = ExpenseCategory::other;
    double net = 0;
};

template <class Row, class Field> QList<Row> largestFirst(QList<Row> rows, Field Row::*by) {
    std::ranges::stable_sort(rows, std::greater(), by);
    return rows;
}

// The shop's figures from `from` up to, but not including, `to`. Amounts and jobs of neighbouring periods add
// up; documents don't always: a sale that was voided within the period counts neither as a receipt nor as a
// void.
struct BusinessReport {
    static BusinessReport build(const AppStore& shop, Time from, Time to);
    // Of the months up to that of `end`, oldest first, for charts: without repairsByTitle and itemsByKey.
    static QList<BusinessReport> monthly(const AppStore& shop, Time end, int months);

    Time from, to;
    QList<TaxLine> salesByRate; // one for each rate; without second-hand sales that are taxed by their margin
    double repairsGross = 0, counterGross = 0;
    int invoiceCount = 0, receiptCount = 0;
    int voidCount = 0; // sales voided in the period, whenever they were made
    OrderedMap<double> receivedByMethod;
    double partsNet = 0, partsCost = 0, labourNet = 0;
    int jobsCreated = 0, jobsCollected = 0, jobsCancelled = 0;
    QList<double> turnaroundDays; // of each job collected
    OrderedMap<TechStat> techByName;
    QMap<QString, RankedRow> repairsByTitle, itemsByKey;
    QList<TaxLine> purchasesByRate;
    QList<CategoryCost> costsByCategory; // one for each category
    int purchaseCount = 0;
    // Second-hand devices whose margin is taxed.
    double marginTax = 0;
    double marginNet = 0; // what their sales brought in, less that tax
    int marginCount = 0;

    double net() const;
    double tax() const;
    double gross() const;
    double received() const;
    double purchasesNet() const;
    double purchaseTax() const;
    double purchasesGross() const;
    double result() const { return net() + marginNet - purchasesNet(); }
    double taxToPay() const { return tax() + marginTax - purchaseTax(); }
    bool hasUsedDevices() const; // sold, taken back or credited
    double partsMargin() const { return partsNet - partsCost; }
    // Those that brought most come first, at most ten repairs and ten items.
    QList<RankedRow> topRepairs() const;
    QList<RankedRow> topItems() const;
    QList<TechStat> technicians() const;
    std::optional<double> avgTurnaroundDays() const;
    std::optional<double> medianTurnaroundDays() const;
};

// What the chart of months can show.
enum class TrendMetric { sales, received, purchases, result, jobs };
constexpr auto textsOf(TrendMetric) {
    return std::array{
        EnumText{"sales", trLater("Sales (net)")}, EnumText{"received", trLater("Money received")},
        EnumText{"purchases", trLater("Purchases (net)")},
        EnumText{"result", trLater("Sales minus purchases")}, EnumText{"jobs", trLater("Jobs collected")}};
}
double figureOf(const BusinessReport& report, TrendMetric metric);
