#pragma once

#include "models/ordered_map.h"
#include "models/purchase.h"

#include <QList>
#include <QMap>
#include <optional>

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

// The shop's figures from `from` up to, but not including, `to`.
struct BusinessReport {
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
    double marginTax = 0;
    int marginCount = 0;

    double net() const;
    double tax() const;
    double gross() const;
    double received() const;
    double purchasesNet() const;
    double purchaseTax() const;
    double purchasesGross() const;
    double result() const { return net() - purchasesNet(); }
    double taxToPay() const { return tax() + marginTax - purchaseTax(); }
    double partsMargin() const { return partsNet - partsCost; }
    // Those that brought most come first, at most ten repairs and ten items.
    QList<RankedRow> topRepairs() const;
    QList<RankedRow> topItems() const;
    QList<TechStat> technicians() const;
    std::optional<double> avgTurnaroundDays() const;
    std::optional<double> medianTurnaroundDays() const;
};
