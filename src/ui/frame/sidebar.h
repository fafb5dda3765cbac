#pragma once

#include "ui/frame/pages.h"
#include "ui/kit/each_minute.h"
#include "ui/kit/theme.h"
#include "ui/kit/view.h"

// The frame's navigation: search, check-in, the pages in groups with live counts.
class Sidebar : public View {
public:
    struct Options {
        PageIndex selected = todayPage;
        std::function<void()> close; // after every action, where the sidebar lies over the page
        bool touch = false;          // larger rows, and a footer with the person
    };
    explicit Sidebar(Options options);
    void update(Options options) { this->options = std::move(options); }
    Element build() override;

private:
    int rowHeight() const { return int((options.touch ? 44 : 32) * theme::textScale()); }
    Element pageRow(const PageRow& page);
    Elements jobLists();
    Element searchField();
    Element checkInRow();
    Element footer();
    template <class F> auto closing(F act) const {
        return [act, close = options.close] {
            if (close) close();
            return act();
        };
    }
    Options options;
    EachMinute minute{[this] { refresh(); }}; // jobs get late by themselves
};
