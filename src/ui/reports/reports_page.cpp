#include "ui/reports/reports_page.h"
#include "data/assistant/requests.h"
#include "data/service_reports.h"
#include "data/store.h"
#include "models/format.h"
#include "reports/business_report_paper.h"
#include "ui/documents/preview.h"
#include "ui/documents/reports.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_header.h"
#include "ui/kit/panel.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/scroll.h"
#include "ui/reports/bar_chart.h"
#include "ui/reports/figures.h"
#include "ui/reports/panels.h"
#include "ui/reports/service_report_rows.h"
#include "ui/shared/choice_chips.h"
#include "ui/shop/open.h"
#include "util/money.h"

#include <QLocale>

ReportsPage::ReportsPage() {
    follow(*store, [this] {
        outdated = true;
        refresh();
    });
}

// --- The figures ---

TimeRange ReportsPage::range() const {
    if (period != ReportPeriod::custom || !customDays) return rangeOf(period, Time::now());
    const auto midnight = [](QDate day) { return Time::local(day.year(), day.month(), day.day()); };
    return {midnight(customDays->first), midnight(customDays->last.addDays(1))};
}

void ReportsPage::count() {
    const TimeRange wanted = range(); // it moves on by itself, too, with the month
    const bool changed = std::exchange(outdated, false);
    if (changed) {
        figures = {.health = averageHealth(*store), .jobs = jobsToReport(*store)};
        for (const Ref<Job>& job : store->unpaidJobs())
            ++figures.unpaid, figures.outstanding += job->balance(store->settings);
    }
    if (!changed && figures.range == wanted) return;
    figures.range = wanted;
    figures.report = BusinessReport::build(*store, wanted.from, wanted.to);
    figures.months = BusinessReport::monthly(*store, wanted.to.plusDays(-1), 12);
}

// --- What is shown ---

Element ReportsPage::build() {
    count();
    return scroll(
        column(
            {header(), column({periods(), headlines(), panels(), breakdownPanel(), hours(),
                               column({sectionTitle(tr("Service reports")), serviceReports(figures.jobs)})})
                           .gap(16)})
            .padding(pagePadding()));
}

Element ReportsPage::header() {
    Elements actions;
    if (aiEnabled(store->settings))
        actions.push_back(outlinedButton(
            tr("Ask about your shop"), [] { return askAboutShop(); }, "auto_awesome"));
    actions.push_back(outlinedButton(
        tr("Spreadsheet"), [this] { return saveSpreadsheet(); }, "table_chart"));
    actions.push_back(outlinedButton(
        tr("Print / PDF"), [this] { return print(); }, "print"));
    return pageHeader(tr("Reports"), tr("Business figures and service reports"), std::move(actions))
        .inToolbar();
}

Element ReportsPage::periods() {
    const QString days = periodLabel(figures.report);
    Elements all;
    for (const ReportPeriod one : allOf<ReportPeriod>()) {
        const bool chosen = one == period, named = one != ReportPeriod::custom || !chosen || !customDays;
        all.push_back(chip(named ? labelOf(one) : days, chosen, [this, one] {
                          return choose(one);
                      }).role(Role::radio, chosen));
    }
    const auto label = text(days).font(13).color(theme::secondary);
    all.push_back(isWide() ? row({label}).along(Along::end).grow() : row({label}));
    return wrap(std::move(all));
}

Element ReportsPage::headlines() const {
    const BusinessReport& report = figures.report;
    const Params tax{{"tax", store->settings.taxLabel()}};
    const int unpaid = figures.unpaid;
    const double toPay = report.taxToPay(), owed = store->owedToCustomers();
    const auto& health = figures.health;
    Elements all{headline({"payments", tr("Sales incl. {tax}", tax), fmtSum(report.gross())}),
                 headline({"percent", tr("{tax} on sales", tax), fmtSum(report.tax())}),
                 headline({"account_balance_wallet", tr("Money received"), fmtSum(report.received())}),
                 headline({"memory", tr("Margin on parts"), fmtSum(report.partsMargin()),
                           report.partsMargin() < -moneyTolerance ? theme::error : theme::good}),
                 headline({"shopping_basket", tr("Purchases (net)"), fmtSum(report.purchasesNet())}),
                 headline({"account_balance", tr("{tax} to pay", tax), fmtSum(toPay),
                           toPay < -moneyTolerance ? theme::good : theme::warning}),
                 headline({"task_alt", tr("Jobs collected"), QString::number(report.jobsCollected)}),
                 headline({"schedule", tr("Average turnaround"), fmtDays(report.avgTurnaroundDays())}),
                 headline({"receipt_long", tr("Unpaid invoices ({count})", {{"count", unpaid}}),
                           fmtSum(figures.outstanding), unpaid ? theme::warning : theme::good})};
    if (report.marginCount != 0)
        all.push_back(
            headline({"devices_other",
                      trn(report.marginCount, "Margin scheme: {tax} on 1 used device",
                          "Margin scheme: {tax} on {n} used devices", {{"tax", store->settings.taxLabel()}}),
                      fmtSum(report.marginTax)}));
    if (owed > moneyTolerance)
        all.push_back(headline({"card_giftcard", tr("Owed to customers (credit and points)"), fmtSum(owed)}));
    all.push_back(
        headline({"favorite_border", tr("Average health score"),
                  health ? QString::number(*health) + " / 100" : QString("–"), scoreColor(health)}));
    return grid(200, std::move(all));
}

// Two beside each other and equally high, where their tables have room.
Element ReportsPage::panels() {
    return byWidth([this](int width) {
        const BusinessReport& report = figures.report;
        Elements all{taxPanel(report), moneyPanel(report),    costsPanel(report),
                     monthByMonth(),   workshopPanel(report), bestSellersPanel(report)};
        if (width < 780) return column(std::move(all)).gap(16);
        Elements pairs;
        for (size_t i = 0; i < all.size(); i += 2)
            pairs.push_back(row({filling(all[i]), filling(all[i + 1])}).gap(16).across(Across::stretch));
        return column(std::move(pairs)).gap(16);
    });
}

Element ReportsPage::monthByMonth() {
    const QLocale language(L10n::language());
    BarChartData chart;
    for (const BusinessReport& month : figures.months) {
        const QString name = language.standaloneMonthName(month.from.month());
        chart.bars.push_back({QString::number(month.from.month()).rightJustified(2, u'0'),
                              name.left(1).toUpper() + name.mid(1) + ' ' + QString::number(month.from.year()),
                              figureOf(month, metric)});
    }
    chart.format = metric == TrendMetric::jobs ? fmtNum : fmtSum;
    chart.color = metric == TrendMetric::purchases                                   ? theme::gold
                  : metric == TrendMetric::received || metric == TrendMetric::result ? theme::good
                                                                                     : theme::lavender;
    const auto choose = [this](TrendMetric one) { metric = one, refresh(); };
    return panel(column({sectionTitle(tr("Month by month")), wrap(choiceChips(metric, choose)), space(16),
                         barChart(chart).key(QString::number(int(metric)))}),
                 22);
}

Element ReportsPage::hours() const {
    const bool wanted = store->settings.timeClock || !store->timeEntries.empty();
    return wanted ? hoursWorked(figures.range.from, figures.range.to) : Element();
}

// --- The period ---

Task<> ReportsPage::choose(ReportPeriod wanted) {
    if (wanted == ReportPeriod::custom) {
        const QDate today = Time::now().date(), start(today.year(), today.month(), 1);
        const Days before = customDays.value_or(Days{start, today});
        DateQuestion question{.title = tr("First day"),
                              .start = before.first,
                              .first = QDate(2000, 1, 1),
                              .last = QDate(today.year() + 1, 12, 31)};
        const auto first = co_await shown(pickDate(question));
        if (!first) co_return;
        question.title = tr("Last day");
        question.first = *first;
        question.start = std::max(*first, before.last);
        const auto last = co_await shown(pickDate(question));
        if (!last) co_return;
        customDays = Days{*first, *last};
    }
    period = wanted;
    refresh();
}

// --- Taking the figures along ---

static QString fileNameOf(const BusinessReport& report, const char* ending) {
    return "Business-report_" + report.from.date().toString(Qt::ISODate) + ending;
}
static void tellFailure(std::exception_ptr error) {
    snack(tr("Export failed: {error}", {{"error", friendlyError(error)}}));
}

Task<> ReportsPage::print() {
    const BusinessReport report = figures.report;
    try {
        FinishedDocument document{
            .fileName = fileNameOf(report, ".pdf"), .format = paper::a4({}), .title = tr("Business report")};
        document.pdf = co_await shown(reports().buildForScreen(
            [report](const Issuer& issuer) { return buildBusinessReportPdf(report, issuer); }));
        co_await shown(previewDocument(document));
    } catch (const std::exception&) {
        tellFailure(std::current_exception());
    }
}

Task<> ReportsPage::saveSpreadsheet() {
    const BusinessReport report = figures.report;
    try {
        const QByteArray table = businessReportCsv(report, store->settings).toUtf8();
        const QString path = co_await shown(reports().saveBytes(table, fileNameOf(report, ".csv")));
        snack(tr("Saved {path}", {{"path", path}}));
        co_await handOver({path});
    } catch (const std::exception&) {
        tellFailure(std::current_exception());
    }
}
