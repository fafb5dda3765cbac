#pragma once

#include "models/check_result.h"
#include "models/ordered_map.h"
#include "util/time.h"

#include <QList>

// What scanning a device found; the store puts it on the job.
struct ScanResult {
    QString platform; // "macOS", or "USB " and the phone's platform
    OrderedMap<QString> profile;
    QList<CheckResult> checks;
    Time at = Time::now();
};
