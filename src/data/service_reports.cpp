#include "data/service_reports.h"
#include "data/records.h"
#include "data/store.h"
#include "models/health_score.h"

#include <cmath>

Records<Job> jobsToReport(const AppStore& shop) {
    const auto isTested = [](const CheckResult& check) { return check.status != CheckStatus::notTested; };
    return recordsWhere(shop.jobsByUpdated(), [&](const Job& job) {
        return job.status != JobStatus::cancelled &&
               (!job.lineItems.isEmpty() || std::ranges::any_of(job.checks, isTested));
    });
}

std::optional<int> averageHealth(const AppStore& shop) {
    double sum = 0;
    int count = 0;
    for (const Ref<Job>& job : shop.jobs)
        if (const auto score = HealthScore::evaluate(job->checks).score) sum += *score, ++count;
    return count ? std::optional(int(std::lround(sum / count))) : std::nullopt;
}
