#include "ui/jobs/job_board.h"
#include "models/format.h"
#include "ui/kit/menu.h"
#include "ui/kit/scroll.h"
#include "ui/shared/looks.h"
#include "ui/shop/change_status.h"
#include "ui/shop/open.h"
#include "ui/shop/tiles.h"

// For those who don't drag.
static void offerStages(const QString& jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) return;
    MenuItems items;
    for (const JobStatus stage : repairStages)
        items.push_back(MenuItem(labelOf(stage), [=] {
                            return changeStatus(jobId, stage);
                        }).chosen(job->status == stage));
    showMenu(std::move(items));
}

static Element card(const Job& job) {
    Elements top{text(job.number).weight(theme::bold).cut().grow()};
    if (job.promisedAt)
        top.push_back(pill(fmtDate(*job.promisedAt), job.isLate() ? theme::error : theme::secondary));
    Elements all{row(std::move(top)).gap(8).height(theme::scaled(24)),
                 text(deviceOf(job).title).font(13.5).cut(), caption(customerOf(job)).cut()};
    if (!job.technician.isEmpty()) all.push_back(text(job.technician).font(12).color(theme::hint).cut());
    return press(column(std::move(all)).gap(1))
        .looks({.fill = 0x0FFFFFFF, .border = 0x1AFFFFFF, .radius = 14},
               {.fill = 0x1AFFFFFF, .border = 0x29FFFFFF, .radius = 14})
        .padding(14, 10)
        .key(job.id)
        .draggable({.what = job.id, .pictureWidth = 250})
        .onTap([id = job.id] { openJob(id); })
        .onContextMenu([id = job.id] { offerStages(id); });
}

static constexpr int besideBar = 12; // room for the scroll bar, so that it covers no card

static Element stageColumn(JobStatus stage, const Records<Job>& jobs) {
    const auto content = [=](bool lit) {
        const int count = int(jobs.size());
        const Element head =
            row({box({}).look({.fill = stageColor(stage), .radius = 4}).size(8, 8),
                 text(labelOf(stage)).weight(theme::semibold).cut().grow(), caption(QString::number(count))})
                .gap(8)
                .padding({4, 2, besideBar + 4, 2});
        const Element cards =
            list(count, [jobs](int i) { return card(*jobs[size_t(i)]); }).gap(8).usualHeight(104);
        const Element body = count ? Element(scroll(padded({0, 0, besideBar, 0}, cards)).grow())
                                   : filling(centered(caption(tr("Drop a job here")).color(theme::hint)));
        return box(column({head, space(10), body}))
            .look({.fill = lit ? 0x14FFFFFFu : 0x09FFFFFFu,
                   .border = lit ? stageColor(stage) : 0x14FFFFFFu,
                   .radius = 18})
            .padding({10, 10, 0, 10});
    };
    return dropTarget(content)
        .accepts([stage](const QString& id) {
            const Ref<Job> job = store->job(id);
            return job && job->status != stage;
        })
        .onDrop([stage](const QString& id) { startFlow(changeStatus(id, stage)); })
        .name("column-" + QString::fromLatin1(nameOf(stage).data()));
}

Element jobBoard(const Records<Job>& jobs, int columnWidth) {
    constexpr int least = 360, aboveBar = 15;
    Elements columns;
    for (const JobStatus stage : repairStages) {
        Records<Job> here;
        std::ranges::copy_if(jobs, std::back_inserter(here),
                             [=](const auto& job) { return job->status == stage; });
        columns.push_back(column({filling(stageColumn(stage, here))}).width(columnWidth));
    }
    return scroll(row(std::move(columns)).across(Across::stretch).padding({0, 0, 0, aboveBar}))
        .sideways()
        .minHeight(least)
        .maxHeight(least)
        .grow()
        .name("board");
}
