#pragma once

#include "util/time.h"

#include <QString>

// A line of the shop's activity log.
struct ActivityEntry {
    Time at = Time::now();
    QString user;
    QString text; // already translated

    template <class V> void fields(V& v);
};
