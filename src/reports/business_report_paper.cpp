#include "reports/business_report_paper.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "reports/document_blocks.h"
#include "reports/pdf_kit.h"
#include "util/money.h"

using namespace paper;

namespace {

// The first column says what a row is about, the others hold its figures.
struct Figures {
    std::vector<double> shares;
    QStringList head;
    QList<QStringList> rows;
    // Sums at the foot.
    QList<QStringList> totals = {};
};

std::vector<Blocks> cellsOf(const QList<QStringList>& rows, const TextStyle& style) {
    std::vector<Blocks> lines;
    for (const QStringList& row : rows) {
        Blocks& cells = lines.emplace_back();
        for (const QString& text : row)
            cells.push_back(tableCell(text, style, cells.empty() ? Align::left : Align::right));
    }
    return lines;
}

BlockPtr tableOf(const Figures& figures) {
    Blocks foot;
    for (const QStringList& total : figures.totals)
        add(foot, {line(rule), table({.shares = figures.shares}, cellsOf({total}, cellTitle))});
    std::vector<Blocks> rows = cellsOf({figures.head}, {.size = 8, .bold = true});
    for (Blocks& row : cellsOf(figures.rows, cellText)) rows.push_back(std::move(row));
    return table({.shares = figures.shares, .headerFill = panel}, std::move(rows), std::move(foot));
}

BlockPtr part(const QString& title, const Figures& figures) {
    return column({heading(title), tableOf(figures)});
}

BlockPtr besideEachOther(BlockPtr left, BlockPtr right) {
    return row({flexible(std::move(left)), gap(16), flexible(std::move(right))});
}

QString whole(int count) { return QString::number(count); }

class Report {
public:
    Report(const BusinessReport& report, const AppSettings& settings)
        : report(report)
        , taxName(settings.taxLabel())
        , tax({{"tax", taxName}}) {}

    Blocks body() const {
        Blocks body{tiles(), sales(), space(4), explanation()};
        add(body, purchases());
        add(body, {space(6), besideEachOther(nullptr, taxToPay()), costsAndPayments(),
                   besideEachOther(partsAndLabour(), workshop())});
        if (!report.techByName.isEmpty()) body.push_back(technicians());
        if (!report.repairsByTitle.isEmpty())
            body.push_back(
                ranked(tr("Top repairs"), tr("Repair"), tr("Count"), report.topRepairs(), trLabel));
        if (!report.itemsByKey.isEmpty())
            body.push_back(ranked(tr("Top parts and products"), tr("Item"), tr("Qty"), report.topItems(),
                                  [](const QString& name) { return name; }));
        return body;
    }

private:
    BlockPtr tiles() const {
        constexpr double between = 8, width = (a4({}).width - 2 * 32 - 3 * between) / 4 - 0.01;
        const auto tile = [](const QString& label, const QString& value) {
            return paper::tile(label, value, ink, width);
        };
        Blocks tiles{tile(tr("Sales incl. {tax}", tax), fmtSum(report.gross())),
                     tile(tr("{tax} on sales", tax), fmtSum(report.tax())),
                     tile(tr("Money received"), fmtSum(report.received())),
                     tile(tr("Margin on parts"), fmtSum(report.partsMargin()))};
        if (report.purchaseCount > 0)
            add(tiles, {tile(tr("Purchases (net)"), fmtSum(report.purchasesNet())),
                        tile(tr("{tax} to pay", tax), fmtSum(report.taxToPay()))});
        add(tiles, {tile(tr("Jobs collected"), whole(report.jobsCollected)),
                    tile(tr("Average turnaround"), fmtDays(report.avgTurnaroundDays()))});
        return wrap(tiles, between);
    }

    BlockPtr byRate(const QString& title, const QString& documents, const QList<TaxLine>& lines,
                    const QStringList& total) const {
        Figures figures{
            {3, 2, 3, 3, 3}, {tr("Rate"), documents, tr("Net"), taxName, tr("Total")}, {}, {total}};
        for (const TaxLine& line : largestFirst(lines, &TaxLine::rate))
            figures.rows << QStringList{fmtTax(line.rate), whole(line.count), fmtSum(line.net),
                                        fmtSum(line.tax), fmtSum(line.gross)};
        return part(title, figures);
    }

    BlockPtr sales() const {
        int documents = 0;
        for (const TaxLine& line : report.salesByRate) documents += line.count;
        return byRate(tr("{tax} summary (by invoice or collection date)", tax), tr("Documents"),
                      report.salesByRate,
                      {tr("Total"), whole(documents), fmtSum(report.net()), fmtSum(report.tax()),
                       fmtSum(report.gross())});
    }

    // Where the sales come from.
    BlockPtr explanation() const {
        QString receipts = trn(report.receiptCount, "1 receipt", "{n} receipts");
        if (report.voidCount > 0)
            receipts +=
                ", " + trn(report.voidCount, "1 refund of an earlier sale", "{n} refunds of earlier sales");
        const QString repairs =
            trn(report.invoiceCount, "Repairs {amount} (1 invoice)", "Repairs {amount} ({n} invoices)",
                {{"amount", fmtSum(report.repairsGross)}});
        const QString counter = tr("Counter sales {amount} ({details}).",
                                   {{"amount", fmtSum(report.counterGross)}, {"details", receipts}});
        const QString advice = tr("Purchases count by their date. Check the figures with your accountant.");
        return box(text(repairs + " · " + counter + " " + advice, {.color = muted, .size = 7.5}),
                   {.padding = Sides::even(4, 0)});
    }

    Blocks purchases() const {
        const QString title = tr("{tax} on purchases", tax);
        if (report.purchaseCount == 0)
            return {heading(title),
                    text(tr("No purchases recorded in this period."), {.color = muted, .size = 8.5})};
        return {byRate(title, tr("Receipts"), report.purchasesByRate,
                       {tr("Total"), whole(report.purchaseCount), fmtSum(report.purchasesNet()),
                        fmtSum(report.purchaseTax()), fmtSum(report.purchasesGross())})};
    }

    BlockPtr taxToPay() const {
        QList<QStringList> rows{{tr("{tax} on sales", tax), fmtSum(report.tax())}};
        // Not among the sales by rate, but due all the same.
        if (report.hasUsedDevices())
            rows << QStringList{tr("{tax} on used devices", tax), fmtSum(report.marginTax)};
        rows << QStringList{tr("{tax} on purchases", tax), fmtSum(report.purchaseTax())};
        return tableOf(
            {{5, 3}, {"", tr("Amount")}, rows, {{tr("{tax} to pay", tax), fmtSum(report.taxToPay())}}});
    }

    BlockPtr costsAndPayments() const {
        if (report.costsByCategory.isEmpty()) return payments();
        return besideEachOther(costs(), payments());
    }

    BlockPtr costs() const {
        Figures figures{{5, 3}, {tr("Category"), tr("Amount")}, {}};
        figures.totals << QStringList{tr("Total"), fmtSum(report.purchasesNet())};
        if (report.hasUsedDevices())
            figures.totals << QStringList{tr("Sales (net)"), fmtSum(report.net())}
                           << QStringList{tr("Used devices (net)"), fmtSum(report.marginNet)};
        figures.totals << QStringList{tr("Sales minus purchases"), fmtSum(report.result())};
        for (const CategoryCost& cost : largestFirst(report.costsByCategory, &CategoryCost::net))
            figures.rows << QStringList{labelOf(cost.category), fmtSum(cost.net)};
        return part(tr("Costs by category (net)"), figures);
    }

    BlockPtr payments() const {
        using Entry = OrderedMap<double>::Entry;
        const QList<Entry> methods(report.receivedByMethod.begin(), report.receivedByMethod.end());
        Figures figures{{5, 3}, {tr("Method"), tr("Amount")}, {}, {{tr("Total"), fmtSum(report.received())}}};
        for (const Entry& entry : largestFirst(methods, &Entry::second))
            figures.rows << QStringList{entry.first, fmtSum(entry.second)};
        return part(tr("Money received by payment method"), figures);
    }

    BlockPtr partsAndLabour() const {
        return part(tr("Parts and labour (net)"), {{5, 3},
                                                   {"", tr("Amount")},
                                                   {{tr("Parts sold"), fmtSum(report.partsNet)},
                                                    {tr("Cost of parts"), fmtSum(report.partsCost)},
                                                    {tr("Margin on parts"), fmtSum(report.partsMargin())},
                                                    {tr("Labour and services"), fmtSum(report.labourNet)}}});
    }

    BlockPtr workshop() const {
        return part(tr("Workshop"), {{5, 3},
                                     {"", tr("Value")},
                                     {{tr("Jobs created"), whole(report.jobsCreated)},
                                      {tr("Jobs collected"), whole(report.jobsCollected)},
                                      {tr("Jobs cancelled"), whole(report.jobsCancelled)},
                                      {tr("Average turnaround"), fmtDays(report.avgTurnaroundDays())},
                                      {tr("Median turnaround"), fmtDays(report.medianTurnaroundDays())}}});
    }

    BlockPtr technicians() const {
        Figures figures{{4, 2, 3, 3}, {tr("Technician"), tr("Jobs"), tr("Net"), tr("Avg. turnaround")}, {}};
        for (const TechStat& person : report.technicians())
            figures.rows << QStringList{
                person.name, whole(person.jobs), fmtSum(person.net),
                fmtDays(person.jobs ? std::optional(person.days / person.jobs) : std::nullopt)};
        return part(tr("Technicians (collected jobs)"), figures);
    }

    template <class Label>
    static BlockPtr ranked(const QString& title, const QString& what, const QString& count,
                           const QList<RankedRow>& entries, Label label) {
        Figures figures{{6, 2, 3}, {what, count, tr("Net")}, {}};
        for (const RankedRow& entry : entries)
            figures.rows << QStringList{label(entry.name), fmtNum(entry.qty), fmtSum(entry.net)};
        return part(title, figures);
    }

    const BusinessReport& report;
    QString taxName;
    Params tax;
};

} // namespace

QString fmtDays(std::optional<double> days) {
    return days ? tr("{days} days", {{"days", fmtNumber(*days, 1)}}) : "–";
}

QString fmtSum(double sum) { return fmtMoney(std::abs(sum) <= moneyTolerance ? 0 : sum); }

QString periodLabel(const BusinessReport& report) {
    return fmtDate(report.from) + " – " + fmtDate(report.to.plusDays(-1));
}

QByteArray buildBusinessReportPdf(const BusinessReport& report, const Issuer& issuer) {
    return PdfKit(issuer).a4Document(tr("Business report"), periodLabel(report), tr("Business report"),
                                     Report(report, issuer.settings).body());
}
