#pragma once

#include "ui/kit/each_minute.h"
#include "ui/kit/view.h"

// How many things need attention, wherever somebody is in the program; opens the list of them.
class AttentionBell : public View {
public:
    AttentionBell();

private:
    Element build() override;
    EachMinute minute{[this] { refresh(); }};
};
