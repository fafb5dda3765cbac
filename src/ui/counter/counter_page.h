#pragma once

#include "ui/counter/till.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

// Sells over the counter, and closes the day.
class CounterPage : public View {
public:
    CounterPage();
    ~CounterPage() override;

private:
    Element build() override;
    Element header();
    Task<> collect();
    void askForCash();

    const std::shared_ptr<Till> till = std::make_shared<Till>();
    Scroller scroller;
};
