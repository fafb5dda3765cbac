#include "ui/job/job_page.h"
#include "data/store.h"
#include "ui/job/check_in_tab.h"
#include "ui/job/diagnose_tab.h"
#include "ui/job/job_actions.h"
#include "ui/job/money_tab.h"
#include "ui/job/next_step.h"
#include "ui/job/overview_tab.h"
#include "ui/job/repair_tab.h"
#include "ui/kit/controls.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/menu.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/staying.h"
#include "ui/kit/view.h"
#include "ui/kit/window.h"
#include "ui/shared/looks.h"
#include "ui/shop/change_status.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/page_keys.h"
#include "ui/shop/tiles.h"

namespace {

struct TabRow {
    JobTab tab;
    const char* label;
    const char* icon;
    Element (*make)(const QString& jobId);
};
constexpr TabRow tabRows[]{
    {JobTab::overview, trLater("Overview"), "article", overviewTab},
    {JobTab::checkIn, trLater("Check-in"), "how_to_reg", checkInTab},
    {JobTab::diagnose, trLater("Diagnose"), "troubleshoot", diagnoseTab},
    {JobTab::repair, trLater("Repair"), "build", repairTab},
    {JobTab::money, trLater("Money"), "payments", moneyTab},
};

class JobPage : public View {
public:
    JobPage(const QString& jobId, JobTab tab, Leave leave);
    ~JobPage() override;
    static JobPage* onTop(const QString& jobId);
    void show(JobTab wanted);

private:
    Element build() override;
    Element header(const Job& job);
    Element statusButton(const Job& job);
    void showMore();
    Element tabStrip();
    Element tabButton(const TabRow& row, int width);
    Element deleted();

    const QString id, focusedBefore;
    JobTab tab;
    Leave leave;
    bool isDeleted = false, tabWasChosen = false;
    EachMinute minute{[this] { refresh(); }}; // what was promised is late by itself, and what is owed overdue
};

std::vector<JobPage*> openPages; // the one opened last lies on top

// --- Opening and closing ---

QString focusedNow() {
    const Ref<Job> job = focusedJob().job();
    return job ? job->id : QString();
}

JobPage::JobPage(const QString& jobId, JobTab tab, Leave leave)
    : id(jobId)
    , focusedBefore(focusedNow())
    , tab(tab)
    , leave(std::move(leave)) {
    openPages.push_back(this);
    focusedJob().set(id);
    follow(*store, [this] {
        const bool wasDeleted = std::exchange(isDeleted, !store->job(id));
        if (isDeleted && !wasDeleted && isSeen()) Window::current()->closeDialogs();
        refresh();
    });
}

JobPage::~JobPage() {
    std::erase(openPages, this);
    if (store && focusedNow() == id) focusedJob().set(focusedBefore);
}

JobPage* JobPage::onTop(const QString& jobId) {
    const bool isIt = !openPages.empty() && openPages.back()->id == jobId && openPages.back()->isSeen();
    return isIt ? openPages.back() : nullptr;
}

void JobPage::show(JobTab wanted) {
    tab = wanted;
    tabWasChosen = true;
    refresh();
}

// --- What stands there ---

Element JobPage::build() {
    const Ref<Job> job = store->job(id);
    if (!job) return deleted();
    Elements tabs;
    for (const TabRow& row : tabRows)
        tabs.push_back(staying(row.tab == tab, [make = row.make, id = id] {
                           return make(id);
                       }).key(QString::number(int(row.tab))));
    return withPageKeys(column({header(*job), tabStrip(), stack(std::move(tabs)).grow(), nextStep(*job)}));
}

Element JobPage::deleted() {
    return column({appBar(tr("Job"), leave), filling(centered(text(tr("This job was deleted."))))});
}

Element JobPage::header(const Job& job) {
    const auto message = when(isWide(), [&] {
        return iconButton("chat_bubble_outline", tr("Message customer"),
                          [id = id] { return messageCustomer(id); });
    });
    return box(row({iconButton("arrow_back", tr("Back"), leave).name("page-close"),
                    column({heading(job.number).font(17, theme::bold, -0.3).lineHeight(1.25).cut(),
                            caption(deviceOf(job).title).lineHeight(1.3).cut()})
                        .grow(),
                    message, statusButton(job), iconButton("more_horiz", tr("More"), [this] { showMore(); })})
                   .gap(6)
                   .padding({4, 0, 16, 0})
                   .height(theme::scaled(56)))
        .look({.fill = theme::black});
}

Element JobPage::statusButton(const Job& job) {
    const QRgb ink = stageTextColor(job.status);
    Elements words{text(labelOf(job.status)).font(12.5, theme::semibold).color(ink).cut()};
    const Look look{.fill = theme::at(0.14, stageColor(job.status)), .radius = 16};
    if (!isOpen(job.status)) return box(row(std::move(words))).look(look).padding(13, 8);
    words.push_back(icon("arrow_drop_down", 20, ink));
    const auto choose = [id = id] {
        const Ref<Job> now = store->job(id);
        if (!now) return;
        MenuItems items;
        for (const JobStatus to : repairStages)
            items.push_back(MenuItem(
                                labelOf(to), [id, to] { return changeStatus(id, to); }, "circle")
                                .iconColor(stageColor(to))
                                .chosen(to == now->status));
        showMenu(std::move(items));
    };
    return press(row(std::move(words)).gap(2))
        .looks(look, {.fill = theme::at(0.24, stageColor(job.status)), .radius = 16})
        .padding({13, 0, 8, 0})
        .height(theme::scaled(32))
        .room(6)
        .tip(tr("Change status"))
        .name("job-status")
        .onTap(choose);
}

void JobPage::showMore() {
    const Ref<Job> job = store->job(id);
    if (!job) return;
    MenuItems items{
        {tr("Message customer"), [id = id] { return messageCustomer(id); }, "chat_bubble_outline"}};
    if (isOpen(job->status))
        items.push_back({tr("Cancel job"), [id = id] { return cancelJob(id); }, "block"});
    if (job->status == JobStatus::cancelled)
        items.push_back({tr("Reopen"), [id = id] { reopenJob(id); }, "undo"});
    if (job->keepForBooks())
        items.push_back(MenuItem(
                            whyItStays(*job), [] {}, "lock")
                            .enabled(false));
    else
        items.push_back(
            MenuItem(
                tr("Delete job"), [id = id, leave = leave] { return deleteJob(id, leave); }, "delete_outline")
                .danger());
    showMenu(std::move(items));
}

Element JobPage::tabStrip() {
    return byWidth([this](int width) {
        constexpr int side = 22;
        const int count = int(std::size(tabRows));
        const int each = width >= 900 ? theme::scaled(112) : width / count;
        Elements all;
        for (const TabRow& row : tabRows) all.push_back(tabButton(row, each));
        return box(column(
                       {row(std::move(all)).gap(0).padding({width >= 900 ? side : 0, 0, 0, 0}), hairline()}))
            .look({.fill = theme::black});
    });
}

Element JobPage::tabButton(const TabRow& one, int width) {
    const bool chosen = one.tab == tab;
    const QRgb ink = chosen ? theme::white : theme::secondary;
    const auto words =
        column({icon(one.icon, 20, ink), text(tr(one.label))
                                             .font(12.5, chosen ? theme::semibold : theme::medium)
                                             .color(ink)
                                             .cut()
                                             .says(chosen && tabWasChosen ? Says::news : Says::words)})
            .gap(3)
            .across(Across::center)
            .along(Along::center);
    return column({press(words)
                       .looks({.radius = 8}, {.fill = 0x0AFFFFFF, .radius = 8})
                       .height(theme::scaled(51))
                       .role(Role::tab, chosen)
                       .onTap([this, to = one.tab] { show(to); }),
                   padded({22, 0, 22, 0},
                          box({}).look({.fill = chosen ? theme::white : 0, .radius = 1}).height(2))})
        .width(width);
}

} // namespace

bool isJobPageSeen(const QString& jobId) { return JobPage::onTop(jobId); }

void showJobPage(const QString& jobId, JobTab tab) {
    if (JobPage* page = JobPage::onTop(jobId)) return page->show(tab);
    openLayer([=](Leave leave) { return view<JobPage>(jobId, tab, leave); }, {.kind = LayerKind::page});
}
