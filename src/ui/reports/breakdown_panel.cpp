#include "data/edit.h"
#include "models/format.h"
#include "reports/business_report_paper.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/reports/figures.h"
#include "ui/reports/reports_page.h"
#include "ui/shared/choice_chips.h"

template <NamedEnum E> static QString fileName(E value) { return QString::fromUtf8(nameOf(value)); }
template <NamedEnum E> static E named(const QString& name, E otherwise) {
    return enumNamed<E>(name.toStdString()).value_or(otherwise);
}

static bool isOfPurchases(BreakdownBy by) {
    return by == BreakdownBy::expenseCategory || by == BreakdownBy::supplier;
}

Element ReportsPage::breakdownPanel() {
    const auto chooseBy = [this](BreakdownBy one) { by = one, refresh(); };
    const auto chooseMeasure = [this](Measure one) { measure = one, refresh(); };
    Elements measures = choiceChips(measure, chooseMeasure);
    measures.insert(measures.begin(), text(tr("Show")).font(12).color(theme::secondary));

    const Params tax{{"tax", store->settings.taxLabel()}};
    const QString what = by == BreakdownBy::paymentMethod ? tr("Money received in the period, less refunds.")
                         : isOfPurchases(by)              ? tr("Purchases in the period, before {tax}.", tax)
                                             : tr("Repair jobs sold in the period, before {tax}.", tax);
    const auto save = flush(textButton(
        tr("Save view"), [this] { return saveView(); }, "bookmark_border"));
    return panel(column({sectionTitle(tr("Breakdown"), save), savedViews(),
                         column({wrap(choiceChips(by, chooseBy)), wrap(std::move(measures))}).gap(10),
                         space(9), groups(), space(7), text(what).font(12).color(theme::secondary)}),
                 22);
}

Element ReportsPage::groups() const {
    const QList<BreakdownRow> rows = breakdown(*store, figures.range.from, figures.range.to, by, measure);
    if (rows.isEmpty()) return text(tr("Nothing in this period.")).font(13.5).color(theme::secondary);
    const bool counted = measure == Measure::count;
    QList<BarRow> bars;
    for (const BreakdownRow& row : rows)
        bars.append({row.label, row.value(measure),
                     counted ? fmtSum(row.total) : trn(std::round(row.count), "1 time", "{n} times")});
    const QRgb color = by == BreakdownBy::paymentMethod ? theme::good
                       : isOfPurchases(by)              ? theme::gold
                                                        : theme::lavender;
    return barList(bars, counted ? fmtNum : fmtSum, color);
}

Element ReportsPage::savedViews() {
    const QList<SavedReportView>& views = store->settings.reportViews;
    if (views.isEmpty()) return {};
    return padded({0, 0, 0, 10}, wrap(each(views, [this](const SavedReportView& view) {
                      return removableChip(
                          view.name, tr("Remove"),
                          action([this, name = view.name] { return removeView(name); }),
                          [this, view] { show(view); }, "bookmark");
                  })));
}

Task<> ReportsPage::saveView() {
    const auto typed = co_await shown(promptText({.title = tr("Save this view"), .label = tr("Name")}));
    const QString name = typed.value_or(QString()).trimmed();
    if (name.isEmpty()) co_return;
    const SavedReportView view{name, fileName(by), fileName(measure), fileName(period)};
    edit([&](AppStore& shop) { ::saveView(shop.settings, view); });
}

Task<> ReportsPage::removeView(QString name) {
    const bool remove =
        co_await shown(confirm({.title = tr("Remove the saved view \"{name}\"?", {{"name", name}}),
                                .message = tr("Only the shortcut is removed. The figures stay."),
                                .confirmLabel = tr("Remove"),
                                .destructive = true}));
    if (!remove) co_return;
    edit([&](AppStore& shop) {
        shop.settings.reportViews.removeIf([&](const SavedReportView& view) { return view.name == name; });
    });
}

void ReportsPage::show(const SavedReportView& view) {
    by = named(view.by, by);
    measure = named(view.measure, measure);
    const ReportPeriod wanted = named(view.period, period);
    if (wanted != ReportPeriod::custom || customDays) period = wanted; // its days aren't saved
    refresh();
}
