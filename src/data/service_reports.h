#pragma once

#include "models/records.h"

#include <optional>

class AppStore;
struct Job;

// Jobs with something to report, a check or a line, but for cancelled ones; what changed last comes first.
Records<Job> jobsToReport(const AppStore& shop);

// The mean health score, 0 to 100, of all devices that were checked.
std::optional<int> averageHealth(const AppStore& shop);
