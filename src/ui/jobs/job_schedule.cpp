#include "data/store.h"
#include "models/format.h"
#include "ui/jobs/job_board.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

using namespace std::chrono_literals;

namespace {

struct Group {
    QString title;
    QRgb color;
    std::optional<Time> before; // none: without a date
    Records<Job> jobs;
};

std::vector<Group> groupsOf(const Records<Job>& jobs) {
    const Time today = Time::now().startOfDay(), farAway = Time::local(2100);
    std::vector<Group> groups{{tr("Overdue\4jobs"), theme::error, today, {}},
                              {tr("Today"), theme::warning, today + 24h, {}},
                              {tr("This week"), theme::lavender, today + 7 * 24h, {}},
                              {tr("Later"), theme::secondary, Time::fromMicros(INT64_MAX), {}},
                              {tr("No date promised"), theme::secondary, {}, {}}};
    Records<Job> open;
    std::ranges::copy_if(jobs, std::back_inserter(open), [](const auto& job) { return isOpen(job->status); });
    std::ranges::stable_sort(open, {}, [=](const auto& job) { return job->promisedAt.value_or(farAway); });
    for (const Ref<Job>& job : open) {
        const auto belongs = [&](const Group& group) {
            return group.before ? job->promisedAt && *job->promisedAt < *group.before : !job->promisedAt;
        };
        std::ranges::find_if(groups, belongs)->jobs.push_back(job);
    }
    std::erase_if(groups, [](const Group& group) { return group.jobs.empty(); });
    return groups;
}

Element head(const Group& group, bool first) {
    return row({box({}).look({.fill = group.color, .radius = 4}).size(8, 8),
                heading(group.title).font(16, theme::semibold, -0.2),
                caption(QString::number(group.jobs.size()))})
        .gap(10)
        .padding({2, first ? 0 : 18, 2, 4});
}

Element scheduleRow(const Job& job) {
    QStringList people{customerOf(job), job.technician};
    people.removeAll({});
    const QString promised = job.promisedAt ? fmtDate(*job.promisedAt) : QStringLiteral("–");
    const Ref<Device> device = store->device(job.deviceId);
    return panel(row({text(promised)
                          .weight(theme::bold)
                          .color(job.isLate() ? theme::error : theme::white)
                          .cut()
                          .width(int(92 * theme::textScale())),
                      column({text(job.number + "  ·  " + (device ? device->title() : QString()))
                                  .weight(theme::semibold)
                                  .cut(),
                              caption(people.join(" · ")).cut()})
                          .grow(),
                      stagePill(job.status)})
                     .gap(14))
        .padding(18, 14)
        .key(job.id)
        .onTap([id = job.id] { openJob(id); });
}

} // namespace

Element jobSchedule(const Records<Job>& jobs) {
    const std::vector<Group> groups = groupsOf(jobs);
    if (groups.empty())
        return emptyState("calendar_month", tr("Nothing here"), tr("There are no open jobs to show."));
    // One list of heads and rows, of which only those in view exist.
    std::vector<std::function<Element()>> rows;
    for (const Group& group : groups) {
        rows.push_back([group, first = rows.empty()] { return head(group, first); });
        for (const Ref<Job>& job : group.jobs) rows.push_back([job] { return scheduleRow(*job); });
    }
    const int count = int(rows.size());
    return list(count, [rows = std::move(rows)](int i) { return rows[size_t(i)](); })
        .gap(10)
        .name("schedule");
}
