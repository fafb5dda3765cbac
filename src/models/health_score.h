#pragma once

#include "models/check_result.h"

#include <QList>
#include <optional>

// What a list of checks says about a device.
struct HealthReport {
    std::optional<int> score; // 0 to 100; none when nothing could be scored
    int passed = 0;
    int warned = 0;
    int failed = 0;
    int untested = 0;
    bool criticalFail = false;

    bool provisional() const { return score && passed + warned + failed < untested; }
    QString grade() const; // English; translated where it is shown
};

struct HealthScore {
    static HealthReport evaluate(const QList<CheckResult>& checks);
};
