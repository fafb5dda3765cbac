#pragma once

#include "models/staff_profile.h"

class AppStore;

// Which view of Today somebody chose, and whose release notes they have seen. Both belong to the person while
// staff sign in, else to this computer.

TodayView resolveTodayView(const AppStore& shop); // the owner's only for those who may see reports
void setTodayView(AppStore& shop, TodayView view);

bool whatsNewDue(const AppStore& shop);
void markWhatsNewSeen(AppStore& shop);
