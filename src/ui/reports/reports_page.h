#pragma once

#include "data/breakdowns.h"
#include "data/business_report.h"
#include "models/records.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/view.h"

struct Job;

// What the shop earned in a period, month by month and in groups, and the reports of its repairs.
class ReportsPage : public View {
public:
    ReportsPage();

private:
    // Counted when the shop's data or the period changed, not for every refresh.
    struct Figures {
        TimeRange range;
        BusinessReport report;
        QList<BusinessReport> months; // up to that in which the period ends
        std::optional<int> health;
        Records<Job> jobs; // with a service report
        int unpaid = 0;
        double outstanding = 0;
    };
    TimeRange range() const;
    void count();

    Element build() override;
    Element header();
    Element periods();
    Element headlines() const;
    Element panels();
    Element monthByMonth();
    Element hours() const;

    // The breakdown and the views of it that somebody saved: breakdown_panel.cpp.
    Element breakdownPanel();
    Element savedViews();
    Element groups() const;
    Task<> saveView();
    Task<> removeView(QString name);
    void show(const SavedReportView& view);

    Task<> choose(ReportPeriod wanted);
    Task<> print();
    Task<> saveSpreadsheet();

    ReportPeriod period = ReportPeriod::thisMonth;
    struct Days {
        QDate first, last;
    };
    std::optional<Days> customDays;
    TrendMetric metric = TrendMetric::sales;
    BreakdownBy by = BreakdownBy::repair;
    Measure measure = Measure::total;

    Figures figures;
    bool outdated = true;
    EachMinute minute{[this] { refresh(); }};
};
