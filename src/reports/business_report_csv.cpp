#include "data/exchange/csv.h"
#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/business_report_paper.h"
#include "util/money.h"

namespace {

using Rows = QList<QStringList>;

QString num(double sum) { return csvNum(std::abs(sum) <= moneyTolerance ? 0 : sum); } // as fmtSum

Rows taxLines(const QList<TaxLine>& lines) {
    Rows rows;
    for (const TaxLine& line : lines)
        rows << QStringList{fmtNumber(line.rate) + " %", QString::number(line.count), num(line.net),
                            num(line.tax), num(line.gross)};
    return rows;
}

Rows ranked(const QList<RankedRow>& entries, bool translated) {
    Rows rows;
    for (const RankedRow& entry : entries)
        rows << QStringList{translated ? trLabel(entry.name) : entry.name,
                            QString::number(qRound64(entry.qty)), num(entry.net)};
    return rows;
}

Rows costs(const QList<CategoryCost>& entries) {
    Rows rows;
    for (const CategoryCost& cost : entries) rows << QStringList{labelOf(cost.category), num(cost.net)};
    return rows;
}

Rows methods(const OrderedMap<double>& received) {
    Rows rows;
    for (const auto& [method, amount] : received) rows << QStringList{method, num(amount)};
    return rows;
}

Rows technicians(const QList<TechStat>& people) {
    Rows rows;
    for (const TechStat& person : people)
        rows << QStringList{person.name, QString::number(person.jobs), num(person.net),
                            person.jobs ? csvNum(person.days / person.jobs, 1) : QString()};
    return rows;
}

} // namespace

QString businessReportCsv(const BusinessReport& report, const AppSettings& settings) {
    const QString taxName = settings.taxLabel();
    const Params tax{{"tax", taxName}};
    const std::optional<double> average = report.avgTurnaroundDays();
    const Rows none{{}};
    // Not among the sales by rate, but in what is due and in the result all the same.
    Rows usedDevicesTax, usedDevices;
    if (report.hasUsedDevices()) {
        usedDevicesTax << QStringList{tr("{tax} on used devices", tax), "", "", num(report.marginTax)};
        usedDevices << QStringList{tr("Sales (net)"), num(report.net())}
                    << QStringList{tr("Used devices (net)"), num(report.marginNet)}
                    << QStringList{tr("Purchases (net)"), num(-report.purchasesNet())};
    }

    return toCsv(Rows{{tr("Business report"), periodLabel(report)}} + none +
                 Rows{{tr("{tax} summary", tax), tr("Documents"), tr("Net"), taxName, tr("Total")}} +
                 taxLines(report.salesByRate) +
                 Rows{{tr("Total"), "", num(report.net()), num(report.tax()), num(report.gross())}} + none +
                 Rows{{tr("{tax} on purchases", tax), tr("Receipts"), tr("Net"), taxName, tr("Total")}} +
                 taxLines(report.purchasesByRate) +
                 Rows{{tr("Total"), QString::number(report.purchaseCount), num(report.purchasesNet()),
                       num(report.purchaseTax()), num(report.purchasesGross())}} +
                 usedDevicesTax + Rows{{tr("{tax} to pay", tax), "", "", num(report.taxToPay())}} + none +
                 Rows{{tr("Costs by category (net)"), tr("Amount")}} + costs(report.costsByCategory) +
                 usedDevices + Rows{{tr("Sales minus purchases"), num(report.result())}} + none +
                 Rows{{tr("Money received"), tr("Amount")}} + methods(report.receivedByMethod) +
                 Rows{{tr("Total"), num(report.received())}} + none +
                 Rows{{tr("Parts and labour (net)"), tr("Amount")},
                      {tr("Parts sold"), num(report.partsNet)},
                      {tr("Cost of parts"), num(report.partsCost)},
                      {tr("Margin on parts"), num(report.partsMargin())},
                      {tr("Labour and services"), num(report.labourNet)}} +
                 none +
                 Rows{{tr("Workshop"), tr("Value")},
                      {tr("Jobs created"), QString::number(report.jobsCreated)},
                      {tr("Jobs collected"), QString::number(report.jobsCollected)},
                      {tr("Jobs cancelled"), QString::number(report.jobsCancelled)},
                      {tr("Average turnaround (days)"), average ? csvNum(*average, 1) : QString()}} +
                 none + Rows{{tr("Technician"), tr("Jobs"), tr("Net"), tr("Avg. turnaround (days)")}} +
                 technicians(report.technicians()) + none +
                 Rows{{tr("Top repairs"), tr("Count"), tr("Net")}} + ranked(report.topRepairs(), true) +
                 none + Rows{{tr("Top parts and products"), tr("Qty"), tr("Net")}} +
                 ranked(report.topItems(), false));
}
