#include "data/job_invoice.h"
#include "data/job_warnings.h"
#include "models/format.h"
#include "ui/job/money_panels.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/panel.h"
#include "ui/shop/give_back.h"
#include "ui/shop/open.h"
#include "util/money.h"

namespace {

Element statePill(PayState state) {
    switch (state) {
    case PayState::none: return greyPill(labelOf(state));
    case PayState::unpaid: return pill(labelOf(state), theme::warning);
    case PayState::partial: return pill(labelOf(state), theme::gold, theme::notice);
    case PayState::paid: break;
    }
    return pill(labelOf(state), theme::good);
}

struct Figure {
    QString label;
    double amount;
};
// The last one counts most. Their digits stand on one line.
Element figures(const std::vector<Figure>& all, int width) {
    const int largest = width < 600 ? 34 : 44;
    Elements columns;
    for (const Figure& one : all) {
        const bool isLast = &one == &all.back();
        const auto label = text(one.label.toUpper())
                               .font(11, theme::semibold, 0.9)
                               .color(theme::at(0.6, theme::white))
                               .cut();
        const auto amount = text(fmtMoney(one.amount))
                                .font(isLast ? largest : 24, theme::semibold, isLast ? -1.2 : -0.5)
                                .lineHeight(1.1)
                                .color(isLast ? theme::white : theme::secondary)
                                .cut();
        columns.push_back(column({label, column({amount})
                                             .along(Along::end)
                                             .padding({0, 0, 0, isLast ? 0 : (largest - 24) / 5})
                                             .height(theme::scaled(largest + 6))})
                              .gap(4));
    }
    return wrap(std::move(columns)).gap(width < 600 ? 28 : 48, 10);
}

Element balance(const Job& job, int width) {
    std::vector<Figure> all{{tr("Total"), job.totals(store->settings).gross}};
    if (const double credited = job.creditedOnCurrentInvoice(); credited > moneyTolerance)
        all.push_back({tr("Credited"), credited});
    all.push_back({tr("Paid"), job.netPaid()});
    const double due = job.owed(store->settings);
    if (job.status != JobStatus::cancelled || due > moneyTolerance)
        all.push_back({tr("Due"), std::max(0.0, due)});
    const bool canRemind = job.invoiceNumber && due > moneyTolerance;
    if (!canRemind) return figures(all, width);
    const auto remind = outlinedButton(tr("Send payment reminder"),
                                       [id = job.id] { return writeMessage(id, MessageKind::reminder); });
    if (width < 760) return column({figures(all, width), row({remind})}).gap(14);
    return row({column({figures(all, width)}).grow(), remind}).across(Across::end);
}

Element invoiceLine(const Job& job) {
    if (!job.invoiceNumber) return {};
    QStringList parts{tr("Invoice {number}", {{"number", *job.invoiceNumber}})};
    if (job.invoiceDate) parts << fmtDate(*job.invoiceDate);
    if (const auto due = job.dueDate()) parts << tr("due {date}", {{"date", fmtDate(*due)}});
    return caption(parts.join(" · "));
}

} // namespace

Element balancePanel(const Job& job) {
    Elements marks;
    if (job.status != JobStatus::cancelled) marks.push_back(statePill(job.payState(store->settings)));
    if (job.isOverdue(store->settings))
        marks.push_back(row({icon("warning_amber", 16, theme::error),
                             text(tr("Overdue")).font(13, theme::semibold).color(theme::error)})
                            .gap(4));
    MoneyPanel parts{.title = tr("Balance"), .mark = row(std::move(marks)).gap(10)};
    if (const Element line = invoiceLine(job)) parts.end = {line};
    parts.body = {byWidth([job](int width) { return balance(job, width); })};
    if (amountToGiveBack(*store, job) > 0) parts.body.push_back(overpaid(job));
    if (const auto deposit = depositFor(job, store->settings))
        parts.body.push_back(
            wrap({text(tr("Suggested deposit: {amount}", {{"amount", fmtMoney(*deposit)}}))
                      .color(theme::warning),
                  flush(textButton(tr("Record deposit"),
                                   [id = job.id, deposit] { return takePayment(id, deposit); }))})
                .gap(20, 0));
    return moneyPanel(std::move(parts));
}
