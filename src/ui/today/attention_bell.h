#pragma once

#include "ui/kit/view.h"
#include "util/time.h"

#include <optional>

// How many things need attention, wherever somebody is in the program; opens the list of them.
class AttentionBell : public View {
public:
    AttentionBell();

private:
    Element build() override;
    void count();

    int total = 0;
    std::optional<Time> countedAt; // none: the shop has changed since
};
