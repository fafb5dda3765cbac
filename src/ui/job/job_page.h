#pragma once

#include "ui/shop/open.h"

// The page on which a repair is worked. Where the job's page lies on top already, it shows the tab.
void showJobPage(const QString& jobId, JobTab tab);
bool isJobPageSeen(const QString& jobId);
