#include "models/health_score.h"

#include <gtest/gtest.h>

namespace {

using enum CheckStatus;

struct Some {
    int count;
    CheckStatus status;
    int weight;
};

HealthReport scoreOf(QList<Some> groups) {
    QList<CheckResult> checks;
    for (const Some& some : groups) {
        CheckResult check;
        check.status = some.status;
        check.weight = some.weight;
        checks += QList<CheckResult>(some.count, check);
    }
    return HealthScore::evaluate(checks);
}

TEST(HealthScore, WeighsTheChecks) {
    const struct {
        QList<Some> checks;
        std::optional<int> score;
        const char* grade;
    } cases[]{
        {{}, {}, "Not scored"},
        {{{3, notTested, 2}, {1, info, 5}, {1, fail, 0}}, {}, "Not scored"},
        {{{1, warn, 3}}, 50, "Fair"},
        {{{1, pass, 2}, {1, fail, 5}}, 29, "Poor"},
        {{{19, pass, 5}, {1, fail, 5}}, 40, "Poor"}, // a critical failure caps the score
        {{{19, pass, 4}, {1, fail, 4}}, 95, "Excellent"},
        {{{1, pass, 2}, {2, notTested, 2}}, 100, "Provisional"},
        {{{2, pass, 2}, {2, notTested, 2}}, 100, "Excellent"},
        {{{169, pass, 1}, {31, fail, 1}}, 85, "Excellent"}, // halves go up
        {{{139, pass, 1}, {61, fail, 1}}, 70, "Good"},
        {{{99, pass, 1}, {101, fail, 1}}, 50, "Fair"},
    };
    for (const auto& [checks, score, grade] : cases) {
        const HealthReport report = scoreOf(checks);
        EXPECT_EQ(report.score, score) << grade;
        EXPECT_EQ(report.grade().toStdString(), grade);
    }
}

TEST(HealthScore, CountsWhatWasScored) {
    const HealthReport report =
        scoreOf({{3, pass, 1}, {2, warn, 1}, {1, fail, 5}, {4, notTested, 1}, {9, notTested, 0}});
    EXPECT_EQ(report.passed, 3);
    EXPECT_EQ(report.warned, 2);
    EXPECT_EQ(report.failed, 1);
    EXPECT_EQ(report.untested, 4);
    EXPECT_TRUE(report.criticalFail);
}

} // namespace
