#pragma once

#include "ui/kit/each_minute.h"
#include "ui/kit/view.h"

#include <QTimer>
#include <optional>

// How many things need attention, wherever somebody is in the program; opens the list of them.
class AttentionBell : public View {
public:
    AttentionBell();

private:
    Element build() override;
    void countAnew();

    std::optional<int> total; // counted when it is needed, not each time that another page is opened
    QTimer pause; // after a change, so that what somebody does isn't slowed down by looking at all jobs
    EachMinute minute{[this] { countAnew(); }};
};
