#pragma once

#include "data/today.h"
#include "ui/kit/box.h"

// What stands above the cards of Today.

Element searchAndActions(bool wide, Action collect); // what the counter does most
Element greetingAndViews(Time now, TodayView shown);
Element headlineRow(const QList<Headline>& headlines);
