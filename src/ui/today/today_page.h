#pragma once

#include "data/today.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

// What everybody sees first: what burns, what is ready, what comes in, and how the day goes.
class TodayPage : public View {
public:
    explicit TodayPage(Element news); // about the program itself
    void update(Element newNews) { news = std::move(newNews); }

private:
    Element build() override;
    Element cards(const TodayModel& today, Time now, bool wide) const;
    void collect();

    Element news;
    QStringList readyJobs;
    bool showsReadyCard = false;
    Scroller scroller;
    EachMinute minute{[this] { refresh(); }};
};
