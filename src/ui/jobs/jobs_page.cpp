#include "ui/jobs/jobs_page.h"
#include "data/search_index.h"
#include "ui/jobs/job_board.h"
#include "ui/jobs/job_details.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_header.h"
#include "ui/shop/focused_job.h"
#include "ui/shop/open.h"
#include "ui/shop/page_keys.h"
#include "ui/shop/tiles.h"
#include "ui/shop/ui_prefs.h"

static const QString listName = "jobs";

JobsPage::JobsPage() {
    follow(*store);
    follow(uiPrefs());
    takeRequest();
    follow(jobsWanted, [this] { takeRequest(); });
}

JobsPage::~JobsPage() { focusedJob().letGo(selected); }

// --- What is shown ---

Element JobsPage::build() {
    shown = jobsToShow();
    if (!selected.isEmpty() && !selectedJob()) select({}); // filtered away, deleted, or not in this view
    if (!selected.isEmpty()) focusedJob().set(selected);

    const int side = pagePadding();
    const Ref<Job> detailed = detailsPossible() ? selectedJob() : nullptr;
    constexpr int paneWidth = 340, gap = 20;
    // The chips keep to their lines when the pane comes, so that no tile moves from under the mouse.
    const int reserved = detailsPossible() && !detailed ? paneWidth + gap : 0;
    const Element top = byWidth([this, reserved](int room) { return searchAndFilters(room, reserved); });
    const Element page = scroll(column({header(), column({top, content()}).gap(14).grow()})
                                    .padding({side, side, detailed ? gap : side, side}))
                             .with(scroller)
                             .key("page")
                             .grow();
    const Element pane = when(detailed, [&] {
        return column({filling(panel(jobDetails(*detailed, [this] { select({}), listFocus.take(); }), 0))})
            .padding({0, side, side, side})
            .width(paneWidth + side);
    });
    return searchedByTyping(query, keys(), row({page, pane}).gap(0).across(Across::stretch),
                            [this] { refresh(); });
}

Element JobsPage::header() {
    const QString counts = trn(store->jobCounts().open, "1 open", "{n} open") + " · " +
                           trn(double(store->jobs.size()), "1 total", "{n} total");
    Elements actions{outlinedButton(
        tr("Scan label"), [] { return scanAndOpen(); }, "qr_code_scanner")};
    if (windowWidth() < 1100) // wider windows have it in the sidebar
        actions.push_back(filledButton(
            tr("Check in a device"), [] { return startNewJob({}); }, "add"));
    return pageHeader(tr("Jobs"), counts, actions).inToolbar();
}

Element JobsPage::searchField() {
    const auto intoList = [this] {
        if (arrangement == Arrangement::list) move(0);
    };
    const auto canEnter = [this] {
        return arrangement == Arrangement::list && !shown.empty() && query.hasFocus();
    };
    return withKeys({{Qt::Key_Down, intoList, canEnter}},
                    field("", query)
                        .icon("search")
                        .hint(tr("Search job number, customer, device, serial, problem…"))
                        .name("jobs-search")
                        .trailing(searchEnder(query, [this] { refresh(); }))
                        .onChange([this](const QString&) { refresh(); })
                        .onSubmit(intoList));
}

// Where the filters would need a second line, they have the first one for themselves.
Element JobsPage::searchAndFilters(int room, int reserved) {
    constexpr int gap = 6, aroundLabel = 22, arrangementsWidth = 126;
    int line = arrangementsWidth;
    for (int i = 0; i <= int(JobFilter::all); ++i)
        line += gap + aroundLabel + widthOf(labelOf(JobFilter(i)), 12.5, theme::semibold);
    const bool fits = line <= room - reserved;
    Elements below = filters();
    if (fits) below.insert(below.begin(), arrangements());
    return column({fits ? searchField() : Element(row({arrangements(), filling(searchField())})),
                   when(!below.empty(),
                        [&] {
                            return padded({0, 0, reserved, 0}, wrap(std::move(below)).gap(gap, 8));
                        })})
        .gap(14);
}

Element JobsPage::arrangements() {
    return segments(Choices<Arrangement>{{Arrangement::list, tr("List"), "format_list_bulleted"},
                                         {Arrangement::board, tr("Board"), "view_column"},
                                         {Arrangement::schedule, tr("Schedule"), "calendar_month"}},
                    arrangement, [this](Arrangement wanted) { show(wanted); });
}

Elements JobsPage::filters() {
    if (arrangement != Arrangement::list) return {};
    Elements all;
    const bool searching = !query.isBlank(); // in all jobs, whatever the filter
    if (special && !searching)
        all.push_back(removableChip(labelOf(*special), tr("Clear"), [this] {
            special.reset();
            refresh();
        }));
    for (int i = 0; i <= int(JobFilter::all); ++i) {
        const auto one = JobFilter(i);
        all.push_back(chip(labelOf(one), !special && !searching && one == filter, [this, one] {
                          special.reset();
                          query.clear();
                          filter = one;
                          refresh();
                      }).padding(11, 0));
    }
    return all;
}

Element JobsPage::content() {
    switch (arrangement) {
    case Arrangement::list: return shown.empty() ? noJobs() : jobList();
    case Arrangement::board: return jobBoard(shown, theme::scaled(isWide() ? 290 : 260));
    case Arrangement::schedule: return jobSchedule(shown);
    }
    return {};
}

Element JobsPage::jobList() {
    const auto row = [this](int i) {
        const Job& job = *shown[size_t(i)];
        return jobTile(job, {.selected = job.id == selected, .tap = [this, id = job.id] { tap(id); }})
            .key(job.id);
    };
    return focusArea(listFocus, list(int(shown.size()), row).gap(10).name(listName));
}

Element JobsPage::noJobs() {
    const QString nothing = tr("Nothing here");
    if (store->jobs.empty()) {
        const bool besideSidebar = windowWidth() >= 1100; // which has the white button
        return emptyState("assignment", tr("No jobs yet"), tr("Check in the first device to start a job."),
                          buttonLook(besideSidebar ? ButtonStyle::outlined : ButtonStyle::filled,
                                     tr("Check in a device"), "add")
                              .onTap([] { return startNewJob({}); }));
    }
    if (!query.isBlank())
        return emptyState("search_off", nothing,
                          tr("No job matches your search. Check the spelling or search for less."),
                          outlinedButton(tr("Clear search"), [this] {
                              query.clear();
                              refresh();
                          }));
    return emptyState("assignment", nothing, tr("No jobs match this filter."),
                      outlinedButton(tr("Show all jobs"), [this] { showAll(); }));
}

// --- Which jobs ---

// A search looks at all jobs, whatever the filter.
Records<Job> JobsPage::jobsToShow() const {
    Records<Job> jobs = store->search().jobs(query.text(), SearchIndex::JobTexts::all);
    if (!query.isBlank() || arrangement != Arrangement::list) return jobs;
    std::erase_if(jobs,
                  [&](const auto& job) { return special ? !passes(*special, *job) : !passes(filter, *job); });
    return jobs;
}

void JobsPage::show(Arrangement wanted) {
    arrangement = wanted;
    refresh();
}

void JobsPage::showAll() {
    special.reset();
    filter = JobFilter::all;
    refresh();
}

void JobsPage::takeRequest() {
    const auto wanted = jobsWanted.take();
    if (!wanted) return;
    special.reset();
    if (const auto* other = std::get_if<Arrangement>(&*wanted)) return show(*other);
    if (const auto* chip = std::get_if<JobFilter>(&*wanted)) filter = *chip;
    if (const auto* inWork = std::get_if<JobsInWork>(&*wanted)) special = *inWork;
    query.clear();
    show(Arrangement::list);
}

// --- The selected job ---

bool JobsPage::detailsPossible() const {
    return windowWidth() >= 1280 && arrangement == Arrangement::list && !uiPrefs().detailsHidden();
}

static auto placeIn(const Records<Job>& jobs, const QString& id) {
    return std::ranges::find_if(jobs, [&](const auto& job) { return job->id == id; });
}

Ref<Job> JobsPage::selectedJob() const {
    if (selected.isEmpty() || arrangement != Arrangement::list) return {};
    const auto at = placeIn(shown, selected);
    return at == shown.end() ? nullptr : *at;
}

void JobsPage::select(const QString& jobId) {
    const QString before = std::exchange(selected, jobId);
    if (jobId.isEmpty())
        focusedJob().letGo(before);
    else {
        focusedJob().set(jobId);
        listFocus.take();
    }
    refresh();
}

void JobsPage::move(int step) {
    if (!step) shown = jobsToShow(); // a scanner presses Return before the list has followed its letters
    if (shown.empty()) return;
    const auto at = placeIn(shown, selected);
    const int last = int(shown.size()) - 1;
    const int to = at == shown.end() ? 0 : std::clamp(int(at - shown.begin()) + step, 0, last);
    select(shown[size_t(to)]->id);
    scroller.revealRow(listName, to);
}

// A second tap opens the job; without room for its details the first one does.
void JobsPage::tap(const QString& jobId) {
    if (detailsPossible() && jobId != selected)
        select(jobId);
    else
        openJob(jobId);
}

// Those of the menus work on the selected job too.
std::vector<Key> JobsPage::keys() {
    const auto inList = [this] {
        const bool isList = arrangement == Arrangement::list && !shown.empty();
        return listFocus.isHere() || (isList && keyboardIsOnPage());
    };
    const auto open = [this] { openJob(selected); };
    const auto onSelected = [this] { return listFocus.isHere() && selectedJob(); };
    return {{Qt::Key_Down, [this] { move(1); }, inList},
            {Qt::Key_Up, [this] { move(-1); }, inList},
            {Qt::Key_Return, open, onSelected},
            {Qt::Key_Enter, open, onSelected}};
}
