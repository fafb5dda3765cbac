#include "models/health_score.h"

#include "l10n/l10n.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int criticalWeight = 5;
constexpr int highestWithCriticalFail = 40;
} // namespace

HealthReport HealthScore::evaluate(const QList<CheckResult>& checks) {
    HealthReport report;
    double reached = 0, possible = 0;
    for (const CheckResult& check : checks) {
        if (check.weight <= 0 || check.status == CheckStatus::info) continue;
        if (check.status == CheckStatus::notTested) {
            ++report.untested;
            continue;
        }
        possible += check.weight;
        if (check.status == CheckStatus::pass) {
            ++report.passed;
            reached += check.weight;
        } else if (check.status == CheckStatus::warn) {
            ++report.warned;
            reached += check.weight * 0.5;
        } else {
            ++report.failed;
            report.criticalFail |= check.weight >= criticalWeight;
        }
    }
    if (possible > 0) {
        const int score = int(std::floor(reached / possible * 100 + 0.5));
        report.score = report.criticalFail ? std::min(score, highestWithCriticalFail) : score;
    }
    return report;
}

QString HealthReport::grade() const {
    if (!score) return trLater("Not scored");
    if (provisional()) return trLater("Provisional");
    if (*score >= 85) return trLater("Excellent");
    if (*score >= 70) return trLater("Good");
    return *score >= 50 ? trLater("Fair") : trLater("Poor");
}
