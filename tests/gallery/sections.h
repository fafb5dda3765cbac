#pragma once

#include "ui/kit/view.h"

// Every element in each of its states, by topic.
struct Section {
    const char *name, *icon;
    Element (*make)();
};
Element readingSection();
Element choosingSection();
Element waitingSection();
Element jobsSection();
Element boardSection();
Element checkInSection();
Element listSection();
