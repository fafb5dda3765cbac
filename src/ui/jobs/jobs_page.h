#pragma once

#include "data/job_lists.h"
#include "data/store.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/field.h"
#include "ui/kit/focus.h"
#include "ui/kit/keys.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

// Every repair of the shop: as a list with a summary beside it, as a board of stages, or by promised date.
class JobsPage : public View {
public:
    JobsPage();
    ~JobsPage() override;

private:
    using Arrangement = JobArrangement;

    Element build() override;
    Element header();
    Element searchField();
    Element searchAndFilters(int room, int reserved);
    Element arrangements();
    Elements filters();
    Element content();
    Element jobList();
    Element noJobs();

    Records<Job> jobsToShow() const;
    bool detailsPossible() const;
    void takeRequest();
    void show(Arrangement wanted);
    void showAll();

    // --- The selected job, in the list ---
    Ref<Job> selectedJob() const; // none when it isn't shown
    void select(const QString& jobId);
    void move(int step);
    void tap(const QString& jobId);
    std::vector<Key> keys();

    Arrangement arrangement = Arrangement::list;
    JobFilter filter = JobFilter::active;
    std::optional<JobsInWork> special; // set by another screen; no chip counts then
    FieldText query;
    Records<Job> shown; // as last built
    QString selected;
    Focus listFocus;
    Scroller scroller;
    EachMinute minute{[this] { refresh(); }}; // what was promised is late by itself
};
