#include "ui/reports/panels.h"
#include "data/store.h"
#include "models/format.h"
#include "reports/business_report_paper.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/reports/figures.h"

namespace {

using Rows = QList<FigureRow>;

Element parts(Elements all) { return panel(column(std::move(all)).grow(), 22); }
Element nextTitle(const QString& title) { return padded({0, 20, 0, 0}, sectionTitle(title)); }
Text nothing(const QString& words) { return text(words).font(13.5).color(theme::secondary); }

QString whole(int count) { return QString::number(count); }
FigureRow sum(const QStringList& cells) { return {cells, FigureRow::sum}; }
FigureRow head(const QStringList& cells) { return {cells, FigureRow::head}; }

Params taxName() { return {{"tax", store->settings.taxLabel()}}; }

Element byRate(const BusinessReport& report) {
    if (report.salesByRate.isEmpty()) return nothing(tr("No sales in this period."));
    Rows rows{head({tr("Rate"), tr("Net"), store->settings.taxLabel(), tr("Total")})};
    for (const TaxLine& line : largestFirst(report.salesByRate, &TaxLine::rate))
        rows.append({{fmtTax(line.rate), fmtSum(line.net), fmtSum(line.tax), fmtSum(line.gross)}});
    rows.append(sum({tr("Total"), fmtSum(report.net()), fmtSum(report.tax()), fmtSum(report.gross())}));
    return figureTable({rows});
}

Element taxToPay(const BusinessReport& report) {
    Rows rows{{{tr("{tax} on sales", taxName()), fmtSum(report.tax())}}};
    if (report.hasUsedDevices()) // not among the sales by rate, but due all the same
        rows.append({{tr("{tax} on used devices", taxName()), fmtSum(report.marginTax)}});
    rows.append({{trn(report.purchaseCount, "{tax} on 1 purchase", "{tax} on {n} purchases", taxName()),
                  fmtSum(-report.purchaseTax())}});
    rows.append(sum({tr("{tax} to pay", taxName()), fmtSum(report.taxToPay())}));
    return figureTable({rows});
}

QString whereSalesComeFrom(const BusinessReport& report) {
    const QString repairs = tr("Repairs {amount} ({invoices})",
                               {{"amount", fmtSum(report.repairsGross)},
                                {"invoices", trn(report.invoiceCount, "1 invoice", "{n} invoices")}});
    const Params sales{{"amount", fmtSum(report.counterGross)},
                       {"receipts", trn(report.receiptCount, "1 receipt", "{n} receipts")},
                       {"refunds", trn(report.voidCount, "1 refund", "{n} refunds")}};
    const QString counter = report.voidCount > 0 ? tr("counter {amount} ({receipts}, {refunds})", sales)
                                                 : tr("counter {amount} ({receipts})", sales);
    return repairs + " · " + counter + ". " +
           tr("Sales count by invoice date, or collection date when there is no invoice; purchases by their "
              "date");
}

Element ranked(const QList<RankedRow>& list, const std::function<QString(const QString&)>& name) {
    if (list.isEmpty()) return nothing(tr("None in this period."));
    Rows rows;
    for (const RankedRow& row : list) rows.append({{name(row.name), fmtNum(row.qty), fmtSum(row.net)}});
    return figureTable({rows, {5, 1, 2}});
}

} // namespace

Element taxPanel(const BusinessReport& report) {
    return parts({sectionTitle(tr("{tax} summary", taxName())), byRate(report), space(20), taxToPay(report),
                  fill(), space(14),
                  text(whereSalesComeFrom(report)).font(12).lineHeight(1.5).color(theme::secondary)});
}

Element moneyPanel(const BusinessReport& report) {
    using Entry = OrderedMap<double>::Entry;
    const QList<Entry> methods(report.receivedByMethod.begin(), report.receivedByMethod.end());
    Rows received;
    for (const Entry& one : largestFirst(methods, &Entry::second))
        received.append({{store->settings.methodLabel(one.first), fmtSum(one.second)}});
    received.append(sum({tr("Total"), fmtSum(report.received())}));

    return parts({sectionTitle(tr("Money received")),
                  methods.isEmpty() ? Element(nothing(tr("Nothing received in this period.")))
                                    : figureTable({received}),
                  nextTitle(tr("Parts and labour (net)")),
                  figureTable({{{{tr("Parts sold"), fmtSum(report.partsNet)}},
                                {{tr("Cost of parts"), fmtSum(report.partsCost)}},
                                sum({tr("Margin on parts"), fmtSum(report.partsMargin())}),
                                {{tr("Labour and services"), fmtSum(report.labourNet)}}}})});
}

Element costsPanel(const BusinessReport& report) {
    Rows costs;
    for (const CategoryCost& cost : largestFirst(report.costsByCategory, &CategoryCost::net))
        costs.append({{labelOf(cost.category), fmtSum(cost.net)}});
    Rows result{{{tr("Sales (net)"), fmtSum(report.net())}}};
    if (report.hasUsedDevices()) result.append({{tr("Used devices (net)"), fmtSum(report.marginNet)}});
    result.append({{tr("Purchases (net)"), fmtSum(-report.purchasesNet())}});
    result.append(sum({tr("Sales minus purchases"), fmtSum(report.result())}));
    return parts({sectionTitle(tr("Costs by category (net)")),
                  costs.isEmpty() ? Element(nothing(tr("No purchases recorded in this period.")))
                                  : figureTable({costs}),
                  space(20), figureTable({result})});
}

Element workshopPanel(const BusinessReport& report) {
    Elements all{sectionTitle(tr("Workshop")),
                 figureTable({{{{tr("Jobs created"), whole(report.jobsCreated)}},
                               {{tr("Jobs collected"), whole(report.jobsCollected)}},
                               {{tr("Jobs cancelled"), whole(report.jobsCancelled)}},
                               {{tr("Median turnaround"), fmtDays(report.medianTurnaroundDays())}}}})};
    Rows people{head({tr("Name\4person"), tr("Jobs"), tr("Net"), tr("Avg. days")})};
    for (const TechStat& person : report.technicians())
        people.append({{person.name, whole(person.jobs), fmtSum(person.net),
                        person.jobs ? fmtNumber(person.days / person.jobs, 1) : QString("–")}});
    if (people.size() > 1) {
        all.push_back(nextTitle(tr("Technicians")));
        all.push_back(figureTable({people}));
    }
    return parts(std::move(all));
}

Element bestSellersPanel(const BusinessReport& report) {
    const auto asWritten = [](const QString& name) { return name; };
    return parts({sectionTitle(tr("Top repairs")), ranked(report.topRepairs(), trLabel),
                  nextTitle(tr("Top parts and products")), ranked(report.topItems(), asWritten)});
}
