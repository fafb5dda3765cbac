#pragma once

#include "ui/kit/each_minute.h"
#include "ui/kit/view.h"

// What whoever works now has on the bench, what waits for them, and what nobody has taken yet.
class BenchesPage : public View {
public:
    BenchesPage();

private:
    Element build() override;
    EachMinute minute{[this] { refresh(); }};
};
