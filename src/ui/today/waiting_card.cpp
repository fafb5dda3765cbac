#include "data/job_names.h"
#include "data/store.h"
#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/shop/quote_answer.h"
#include "ui/today/cards.h"

namespace {

constexpr int mostRows = 4;

QString sinceWhen(const Job& job, Time now) {
    if (job.quoteExpired(store->settings, now))
        return tr("Quote expired {date}", {{"date", fmtDate(*job.quoteValidUntil(store->settings))}});
    const auto days = (now - job.quoteSentAt.value_or(job.updatedAt)) / std::chrono::hours(24);
    return days < 1 ? tr("Quote sent today")
                    : trn(double(days), "Quote sent 1 day ago", "Quote sent {n} days ago");
}

Element quoteRow(const Job& job, Time now) {
    const bool expired = job.quoteExpired(store->settings, now);
    const QString amount = fmtMoney(job.totals(store->settings).gross);
    return rowOf(column({nameLine(customerName(*store, job)),
                         aboutLine(deviceName(*store, job) + " · " + amount),
                         aboutLine(sinceWhen(job, now)).color(expired ? theme::amber : theme::secondary),
                         space(8),
                         wrap({callButton(job), smallButton(tr("Customer said yes"),
                                                            [id = job.id] { return customerSaidYes(id); })})
                             .gap(8, 6)}),
                 [id = job.id] { openJob(id); })
        .key(job.id);
}

Element dueRow(int count) {
    const bool any = count > 0;
    const Element line = row({icon("schedule", 20, any ? theme::rose : theme::secondary),
                              text(tr("Due today or late: {n}", {{"n", count}})).grow(),
                              when(any, icon("chevron_right", 20, theme::secondary))})
                             .gap(10);
    if (!any) return column({line}).along(Along::center).minHeight(44);
    return press(line).look({.radius = 12}).reach(10).minHeight(44).onTap([] {
        openJobs(JobArrangement::schedule);
    });
}

} // namespace

Element waitingCard(const TodayModel& today, Time now) {
    const auto& quotes = today.waitingQuotes;
    const int count = int(quotes.size()), more = count - mostRows;
    Elements all;
    Elements rows;
    for (int i = 0; i < std::min(count, mostRows); ++i) rows.push_back(quoteRow(*quotes[size_t(i)], now));
    if (count)
        all.push_back(rowsOf(std::move(rows)));
    else
        all.push_back(quietLine(tr("No quotes waiting for an answer.")));
    if (more > 0)
        all.push_back(row({flush(textButton(trn(more, "1 more in Jobs", "{n} more in Jobs"),
                                            [] { openJobs(JobFilter::approval); }))}));
    all.push_back(padded({0, 8, 0, 0}, hairline()));
    all.push_back(dueRow(today.dueOrLate));
    return card(tr("Waiting for an answer"),
                when(count > 0, [&] { return pill(QString::number(count), theme::notice); }), std::move(all))
        .padding({18, 18, 18, 8});
}
