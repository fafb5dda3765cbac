#include "data/business_report.h"
#include "data/job_names.h"
#include "data/store.h"
#include "data/takings.h"
#include "util/money.h"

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
    QList<RankedRow> sold = byNet(rows.values());
    // What was sold and came back as a whole.
    sold.removeIf([](const RankedRow& row) { return row.qty == 0 && std::abs(row.net) <= moneyTolerance; });
    return sold.first(std::min(sold.size(), most));
}

TaxLine& lineOf(QList<TaxLine>& lines, double rate) {
    rate = roundToCents(rate);
    const auto found = std::ranges::find(lines, rate, &TaxLine::rate);
    return found == lines.end() ? lines.emplaceBack(TaxLine{.rate = rate}) : *found;
}

void add(TaxLine& line, const Totals& totals) {
    line.net += totals.net;
    line.tax += totals.tax;
    line.gross += totals.gross;
}

double& costOf(QList<CategoryCost>& costs, ExpenseCategory category) {
    const auto found = std::ranges::find(costs, category, &CategoryCost::category);
    return found == costs.end() ? costs.emplaceBack(CategoryCost{category}).net : found->net;
}

void rank(QMap<QString, RankedRow>& rows, const QString& key, const QString& name, double qty, double net) {
    RankedRow& row = rows[key];
    if (row.name.isEmpty()) row.name = name;
    row.qty += qty;
    row.net += net;
}

// Goes through the shop's records once, and adds each to the period in which it counts.
class Books {
public:
    // The periods follow each other, and end where the next one begins.
    Books(const AppStore& shop, const QList<Time>& bounds, bool ranked)
        : shop(shop)
        , bounds(bounds)
        , ranked(ranked) {
        for (int i = 0; i + 1 < bounds.size(); ++i) {
            BusinessReport& report = reports.emplaceBack();
            report.from = bounds[i], report.to = bounds[i + 1];
        }
        invoices.resize(size_t(reports.size()));
        for (const Ref<UsedDevice>& used : shop.usedDevices) {
            if (used->saleId && !usedBySale.contains(*used->saleId)) usedBySale[*used->saleId] = used.get();
            for (const QString& sale : used->returnedSales) usedBySale[sale] = used.get();
        }
    }

    QList<BusinessReport> closed() {
        if (reports.isEmpty()) return {};
        for (const Ref<Job>& job : shop.jobs) count(*job);
        for (const Ref<Sale>& sale : shop.sales) count(*sale);
        eachMoneyMove(shop, bounds.first(), bounds.last(), [this](const MoneyMove& money) {
            addMoney(at(money.at)->receivedByMethod[money.method], money.amount);
        });
        for (const Ref<Purchase>& purchase : shop.purchases) count(*purchase);
        for (int i = 0; i < reports.size(); ++i) reports[i].invoiceCount = int(invoices[size_t(i)].size());
        return std::move(reports);
    }

private:
    // The report of the period in which a time lies, if there is one.
    BusinessReport* at(std::optional<Time> time) {
        if (!time || *time < bounds.first() || *time >= bounds.last()) return nullptr;
        return &reports[std::ranges::upper_bound(bounds, *time) - bounds.begin() - 1];
    }

    void count(const Job& job) {
        if (BusinessReport* report = at(job.createdAt)) ++report->jobsCreated;
        if (job.status == JobStatus::cancelled)
            if (BusinessReport* report = at(job.updatedAt)) ++report->jobsCancelled;
        if (BusinessReport* report = at(job.collectedAt())) collect(*report, job);
        for (const CreditNote& note : job.creditNotes)
            if (BusinessReport* report = at(note.date)) report->repairsGross += book(*report, note, -1).gross;
        // What an invoice came to before it was credited in full is what its credit notes took back.
        for (const CreditedInvoice& invoice : job.creditedInvoices) {
            BusinessReport* report = at(invoice.date);
            if (!report) continue;
            countInvoice(*report, invoice.number);
            for (const CreditNote& note : job.creditNotes)
                if (note.originalNumber == invoice.number)
                    report->repairsGross += book(*report, note, +1).gross;
        }
        if (BusinessReport* report = at(job.soldAt())) sell(*report, job);
    }

    void collect(BusinessReport& report, const Job& job) {
        using std::chrono::minutes;
        const double days =
            double(std::chrono::duration_cast<minutes>(*job.collectedAt() - job.createdAt).count()) / 1440;
        ++report.jobsCollected;
        report.turnaroundDays << days;
        const QString name = technicianName(job);
        TechStat& person = report.techByName[name];
        person.name = name;
        ++person.jobs;
        person.net += job.totals(shop.settings).net;
        person.days += days;
    }

    void sell(BusinessReport& report, const Job& job) {
        const Totals totals = job.totals(shop.settings);
        addTax(report, totals, +1);
        addLines(report, job.lineItems, totals, +1);
        report.repairsGross += totals.gross;
        if (job.invoiceNumber) countInvoice(report, *job.invoiceNumber);
        if (!ranked) return;
        const QString title = repairName(job);
        rank(report.repairsByTitle, title.toLower(), title, 1, totals.net);
    }

    void count(const Sale& sale) {
        BusinessReport *made = at(sale.at), *voided = at(sale.voidedAt);
        if (made != voided) {
            if (made) ++made->receiptCount, sell(*made, sale, +1);
            if (voided) ++voided->voidCount, sell(*voided, sale, -1);
        }
        double credited = 0;
        for (const CreditNote& note : sale.creditNotes) {
            const double before = std::exchange(credited, credited + note.totals().gross);
            BusinessReport* report = at(note.date);
            if (!report) continue;
            report->counterGross -= note.totals().gross;
            if (sale.marginScheme) {
                addLines(*report, note.lines, note.totals(), -1);
                addMargin(*report, before - credited, marginTax(sale, credited) - marginTax(sale, before));
                const double left = sale.totals().gross - credited;
                if (left <= moneyTolerance && left + credited - before > moneyTolerance)
                    addUsedDevice(*report, sale, -1);
            } else {
                book(*report, note, -1);
            }
        }
    }

    void sell(BusinessReport& report, const Sale& sale, int sign) {
        const Totals totals = sale.totals();
        addLines(report, sale.lines, totals, sign);
        report.counterGross += sign * totals.gross;
        if (!sale.marginScheme) {
            addTax(report, totals, sign);
            return;
        }
        addMargin(report, sign * totals.gross, sign * marginTax(sale, 0));
        addUsedDevice(report, sale, sign);
    }

    // The sale's line has no cost of its own: the device's is what the shop paid for it.
    void addUsedDevice(BusinessReport& report, const Sale& sale, int sign) const {
        report.marginCount += sign;
        if (const UsedDevice* used = usedBySale.value(sale.id)) report.partsCost += sign * used->price;
    }

    double marginTax(const Sale& sale, double credited) const {
        const UsedDevice* used = usedBySale.value(sale.id);
        const double rate = sale.marginTaxRate.value_or(shop.settings.taxRate);
        return used ? used->marginVat(sale.totals().gross - credited, rate) : 0;
    }
    static void addMargin(BusinessReport& report, double gross, double tax) {
        report.marginTax += tax;
        report.marginNet += gross - tax;
        report.partsNet -= tax; // its line was counted with the tax in it
    }

    void count(const Purchase& purchase) {
        BusinessReport* report = at(purchase.date);
        if (!report) return;
        const Totals local = purchase.local();
        TaxLine& line = lineOf(report->purchasesByRate, local.rate);
        add(line, local);
        ++line.count;
        costOf(report->costsByCategory, purchase.category) += local.net;
        ++report->purchaseCount;
    }

    void countInvoice(const BusinessReport& report, const QString& number) {
        invoices[size_t(&report - reports.constData())].insert(number);
    }

    // A credit note counts against the sales, or for them once more. Returns what it adds.
    Totals book(BusinessReport& report, const CreditNote& note, int sign) {
        const Totals totals = note.totals();
        addLines(report, note.lines, totals, sign);
        return addTax(report, totals, sign);
    }

    static Totals addTax(BusinessReport& report, const Totals& totals, int sign) {
        const Totals signedTotals{sign * totals.net, sign * totals.tax, sign * totals.gross};
        TaxLine& line = lineOf(report.salesByRate, totals.rate);
        add(line, signedTotals);
        if (sign > 0) ++line.count;
        return signedTotals;
    }

    template <class Lines>
    void addLines(BusinessReport& report, const Lines& lines, const Totals& priced, int sign) {
        for (const auto& line : lines) {
            const double qty = sign * line.qty;
            const double net = Totals::of(priced.includesTax, qty * line.unitPrice, priced.rate).net;
            (line.isPart ? report.partsNet : report.labourNet) += net;
            if (line.isPart) report.partsCost += qty * line.unitCost;
            if (!ranked || !(line.itemId || line.isPart)) continue;
            const QString name = line.description.trimmed();
            rank(report.itemsByKey, line.itemId ? *line.itemId : name.toLower(), name, qty, net);
        }
    }

    const AppStore& shop;
    const QList<Time> bounds;
    const bool ranked;
    QList<BusinessReport> reports;
    std::vector<QSet<QString>> invoices; // their numbers, by report
    QHash<QString, const UsedDevice*> usedBySale;
};

} // namespace

BusinessReport BusinessReport::build(const AppStore& shop, Time from, Time to) {
    return Books(shop, {from, to}, true).closed().first();
}

QList<BusinessReport> BusinessReport::monthly(const AppStore& shop, Time end, int months) {
    QList<Time> bounds;
    for (int i = 0; i <= months; ++i) bounds << Time::local(end.year(), end.month() - months + 1 + i);
    return Books(shop, bounds, false).closed();
}

TimeRange rangeOf(ReportPeriod period, Time now) {
    const int year = now.year(), month = now.month(), quarter = (month - 1) / 3 * 3 + 1;
    const auto months = [year](int from, int count) {
        return TimeRange{Time::local(year, from), Time::local(year, from + count)};
    };
    switch (period) {
    case ReportPeriod::thisMonth: return months(month, 1);
    case ReportPeriod::lastMonth: return months(month - 1, 1);
    case ReportPeriod::thisQuarter: return months(quarter, 3);
    case ReportPeriod::lastQuarter: return months(quarter - 3, 3);
    case ReportPeriod::lastYear: return months(-11, 12);
    case ReportPeriod::thisYear:
    case ReportPeriod::custom: break;
    }
    return months(1, 12);
}

double figureOf(const BusinessReport& report, TrendMetric metric) {
    switch (metric) {
    case TrendMetric::sales: return report.net();
    case TrendMetric::received: return report.received();
    case TrendMetric::purchases: return report.purchasesNet();
    case TrendMetric::result: return report.result();
    case TrendMetric::jobs: return report.jobsCollected;
    }
    return 0;
}

double BusinessReport::net() const { return sumOf(salesByRate, &TaxLine::net); }
double BusinessReport::tax() const { return sumOf(salesByRate, &TaxLine::tax); }
double BusinessReport::gross() const { return sumOf(salesByRate, &TaxLine::gross); }
double BusinessReport::purchasesNet() const { return sumOf(purchasesByRate, &TaxLine::net); }
double BusinessReport::purchaseTax() const { return sumOf(purchasesByRate, &TaxLine::tax); }
double BusinessReport::purchasesGross() const { return sumOf(purchasesByRate, &TaxLine::gross); }

bool BusinessReport::hasUsedDevices() const {
    return marginCount != 0 || std::abs(marginNet) > moneyTolerance;
}

double BusinessReport::received() const {
    double sum = 0;
    for (const auto& [method, amount] : receivedByMethod) addMoney(sum, amount);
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
