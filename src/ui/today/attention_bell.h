#pragma once

#include "ui/kit/each_minute.h"
#include "ui/kit/view.h"

#include <optional>

// How many things need attention, wherever somebody is in the program; opens the list of them.
class AttentionBell : public View {
public:
    AttentionBell();

private:
    Element build() override;
    void countAnew();

    std::optional<int> total; // counted when it is needed, not each time that another page is opened
    EachMinute minute{[this] { countAnew(); }};
};
