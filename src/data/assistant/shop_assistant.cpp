#include "data/assistant/shop_assistant.h"

#include "data/breakdowns.h"
#include "data/business_report.h"
#include "data/price_list.h"
#include "data/records.h"
#include "data/store.h"
#include "models/format.h"
#include "util/money.h"

using namespace std::chrono_literals;

namespace {

constexpr size_t mostRows = 80; // of a table: the request stays short

QString amount(double money) { return QString::number(money, 'f', 2); }
QString tenths(double number) { return QString::number(number, 'f', 1); }
QString day(std::optional<Time> time) { return time ? time->date().toString(Qt::ISODate) : QString(); }
QString yesNo(bool is) { return is ? "yes" : "no"; }
template <NamedEnum E> QString named(E value) { return QString::fromUtf8(nameOf(value)); }
QString row(const QStringList& cells) { return cells.join(" | "); }

template <class List, class Text> QString listed(const List& list, Text text) {
    QStringList texts;
    for (const auto& one : list) texts.append(text(one));
    return texts.join("; ");
}

template <class T> Records<T> firstRows(Records<T> list) {
    list.resize(std::min(list.size(), mostRows));
    return list;
}

class Snapshot {
public:
    explicit Snapshot(const AppStore& shop)
        : shop(shop) {}

    QString text() {
        about();
        months();
        openJobs();
        unpaidInvoices();
        thisYear();
        stock();
        return lines.join('\n') + '\n';
    }

private:
    void about() {
        lines << QString("Shop: %1; country %2; currency %3; tax %4 %5% (prices %6 tax). Today %7.")
                     .arg(settings.businessName.isEmpty() ? "(no name)" : settings.businessName,
                          settings.countryName.isEmpty() ? settings.countryCode : settings.countryName,
                          settings.currency, settings.taxName, fmtNum(settings.taxRate),
                          settings.pricesIncludeTax ? "include" : "exclude", day(now))
              << QString("Customers %1, devices %2, jobs %3, technicians: %4.")
                     .arg(shop.customers.size())
                     .arg(shop.devices.size())
                     .arg(shop.jobs.size())
                     .arg(settings.technicians.join(", "))
              << "";
    }

    void months() {
        lines << "MONTHLY FIGURES (amounts before tax unless stated)"
              << "month | sales | sales incl. tax | tax on sales | money received | purchases | tax on "
                 "purchases | "
                 "jobs created | jobs collected | invoices | counter sales";
        for (const BusinessReport& month : BusinessReport::monthly(shop, now, 13))
            lines << row({day(month.from).left(7), amount(month.net()), amount(month.gross()),
                          amount(month.tax()), amount(month.received()), amount(month.purchasesNet()),
                          amount(month.purchaseTax()), QString::number(month.jobsCreated),
                          QString::number(month.jobsCollected), QString::number(month.invoiceCount),
                          QString::number(month.receiptCount)});
        lines << "";
    }

    void openJobs() {
        Records<Job> open = recordsWhere(shop.jobs, [](const Job& job) {
            return job.status != JobStatus::collected && job.status != JobStatus::cancelled;
        });
        std::ranges::stable_sort(open, {}, [](const Ref<Job>& job) { return job->createdAt; });
        lines << QString("OPEN JOBS (%1)").arg(open.size())
              << "job | status | days open | device | customer | technician | repair | total incl. tax | "
                 "paid | "
                 "approved | quote sent";
        for (const Ref<Job>& job : firstRows(open)) {
            const auto device = shop.device(job->deviceId);
            lines << row({job->number, named(job->status), QString::number((now - job->createdAt) / 24h),
                          device ? device->title() + " (" + named(device->type) + ")" : "", customerOf(*job),
                          job->technician, job->repairTitle, amount(job->totals(settings).gross),
                          amount(job->netPaid()), yesNo(job->approved), day(job->quoteSentAt)});
        }
        lines << "";
    }

    void unpaidInvoices() {
        const Records<Job> unpaid = shop.unpaidJobs();
        lines << QString("UNPAID INVOICES (%1, total %2)").arg(unpaid.size()).arg(amount(shop.outstanding()))
              << "invoice | job | customer | invoice date | due date | total | balance | overdue";
        for (const Ref<Job>& job : firstRows(unpaid)) {
            const double balance = job->balance(settings);
            const auto due = job->dueDate();
            lines << row({job->invoiceNumber.value_or(QString()), job->number, customerOf(*job),
                          day(job->invoiceDate), day(due), amount(job->totals(settings).gross),
                          amount(balance), yesNo(due && now > *due && balance > moneyTolerance)});
        }
        lines << "";
    }

    void thisYear() {
        const Time from = Time::local(now.year()), to = Time::local(now.year() + 1);
        const BusinessReport year = BusinessReport::build(shop, from, to);
        lines << "THIS YEAR: technicians (collected jobs) name | jobs | sales | average days";
        for (const TechStat& one : year.technicians())
            lines << row({one.name, QString::number(one.jobs), amount(one.net),
                          one.jobs ? tenths(one.days / one.jobs) : QString()});
        const auto sold = [](const RankedRow& row) {
            return QString("%1 (%2, %3)").arg(row.name, QString::number(row.qty, 'f', 0), amount(row.net));
        };
        const auto turnaround = year.avgTurnaroundDays();
        auto suppliers = breakdown(shop, from, to, BreakdownBy::supplier);
        suppliers.resize(std::min<qsizetype>(suppliers.size(), 10));
        lines << "Top repairs: " + listed(year.topRepairs(), sold)
              << "Top parts and products: " + listed(year.topItems(), sold)
              << QString("Margin on parts: sold %1, cost %2. Average turnaround %3 days.")
                     .arg(amount(year.partsNet), amount(year.partsCost),
                          turnaround ? tenths(*turnaround) : "-")
              << "Costs by category: " + listed(year.costsByCategory,
                                                [](const CategoryCost& cost) {
                                                    return named(cost.category) + ' ' + amount(cost.net);
                                                })
              << "Top suppliers: " + listed(suppliers,
                                            [](const BreakdownRow& supplier) {
                                                return supplier.label + ' ' + amount(supplier.total);
                                            })
              << "";
    }

    void stock() {
        const QString low = listed(shop.lowStock(), [](const Ref<PriceItem>& item) {
            return QString("%1 (%2, warn at %3)")
                .arg(item->name, QString::number(item->stock), QString::number(item->minStock));
        });
        lines << "LOW STOCK: " + (low.isEmpty() ? "none" : low)
              << "Stock value at cost: " + amount(stockValue(shop.items)) + ".";
    }

    QString customerOf(const Job& job) const {
        const auto customer = shop.customer(job.customerId);
        return customer ? customer->name : QString();
    }

    const AppStore& shop;
    const AppSettings& settings = shop.settings;
    const Time now = Time::now();
    QStringList lines;
};

QString briefing(const AppStore& shop) {
    const AppSettings& settings = shop.settings;
    return "You are the assistant inside the repair-shop app Quelmo, used by " +
           (settings.businessName.isEmpty() ? "the shop" : settings.businessName) +
           ". Answer questions about the shop using only the data below. If the data cannot answer a "
           "question, say "
           "so briefly and say where in the app to look (Jobs, Customers, Reports, Purchases, Price list, "
           "Counter). "
           "Amounts are in " +
           settings.currency + ". Answer in " + languageOf(settings.appLanguage()).englishName +
           ", briefly, in plain text; short lists are fine, no tables or markdown headings.\n\nDATA\n" +
           shopSnapshot(shop);
}

} // namespace

QString shopSnapshot(const AppStore& shop) { return Snapshot(shop).text(); }

Task<QString> askShop(QString question, QList<AnsweredQuestion> earlier) {
    AiRequest request{.maxTokens = 1200,
                      .system = briefing(*store),
                      .key = store->settings.aiKey,
                      .model = store->settings.aiModel};
    for (const AnsweredQuestion& turn : earlier)
        request.messages << AiMessage{AiMessage::user, turn.question}
                         << AiMessage{AiMessage::assistant, turn.answer};
    request.messages << AiMessage{AiMessage::user, question};
    return aiRequest(request);
}
