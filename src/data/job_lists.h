#pragma once

#include "models/job.h"

#include <variant>

// Which jobs a list holds.

// The chips of the jobs page, in their order.
enum class JobFilter { active, attention, approval, ready, unpaid, closed, all };
QString labelOf(JobFilter filter);
bool passes(JobFilter filter, const Job& job);

// Something to look at now: late, a quote that ran out, not collected or not paid for long.
bool needsAttention(const Job& job);

// Jobs in work that other screens ask for; with nothing set, all that are on the go.
struct JobsInWork {
    std::optional<JobStatus> stage = {}; // repairing: tests too
    bool late = false, mine = false;
};
QString labelOf(const JobsInWork& which);
bool passes(const JobsInWork& which, const Job& job);

// What the jobs page is asked to show: a chip's jobs, others, or all in another arrangement.
enum class JobArrangement { list, board, schedule };
using JobsWanted = std::variant<JobFilter, JobsInWork, JobArrangement>;
