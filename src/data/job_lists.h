#pragma once

#include "models/job.h"
#include "util/request.h"

#include <functional>

// Which jobs the jobs page lists.

// The chips, in their order.
enum class JobFilter { active, attention, approval, ready, unpaid, closed, all };
QString labelOf(JobFilter filter);
bool passes(JobFilter filter, const Job& job);

// Something to look at now: late, a quote that ran out, not collected or not paid for long.
bool needsAttention(const Job& job);

// A filter that only other screens set: "onthego", "mine", "late", "late:mine", or "stage:" and a status.
struct SpecialFilter {
    QString label;
    std::function<bool(const Job&)> passes;
};
std::optional<SpecialFilter> specialFilter(const QString& name);

// What the jobs page is asked to show: the name of a special filter, of a chip's filter, "board" or
// "schedule". Whoever asks then makes the frame show the page.
extern Request<QString> jobFilterRequest;
// The job that it is asked to select.
extern Request<QString> jobToSelect;
