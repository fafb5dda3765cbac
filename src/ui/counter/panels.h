#pragma once

#include "ui/counter/till.h"
#include "ui/kit/scroll.h"

// The parts of the counter's page.
Element productsPanel(std::shared_ptr<Till> till, const Scroller& page);
Element salePanel(std::shared_ptr<Till> till, const Scroller& page);
Element todaysSales();
Element dayReports(); // nothing before the first close of a day
