#pragma once

#include "data/today.h"
#include "ui/kit/element.h"

// Who works on what.

Element benchesCard(const TodayModel& today);
Element myBenchCard(const TodayModel& today);
Element myQueueCard(const TodayModel& today);
Element unassignedCard(const TodayModel& today);
