#pragma once

#include "data/store.h"
#include "ui/kit/element.h"

// Open jobs as cards in a column for each status, moved on by dragging them. In the order given.
// It takes the height that is left of the page.
Element jobBoard(const Records<Job>& jobs, int columnWidth);

// Open jobs by the date promised to the customer.
Element jobSchedule(const Records<Job>& jobs);
