#pragma once

#include "data/store.h"

// What the shop should know before it goes on with a job.

enum class WarningKind { warrantyReturn, belowCost, lowMargin, deposit };
struct JobWarning {
    WarningKind kind;
    QString text;
    QString earlierJobId = {}; // whose warranty it may be
    // Margins aren't for everybody.
    bool tellsMargin() const { return kind == WarningKind::belowCost || kind == WarningKind::lowMargin; }
};
std::vector<JobWarning> jobWarnings(const Job& job, const AppStore& shop);

// What to ask for before a large repair begins, in whole units of money; none when nothing is to be asked.
std::optional<double> depositFor(const Job& job, const AppSettings& settings);
