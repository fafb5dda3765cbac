#pragma once

#include "models/new_id.h"
#include "util/time.h"

// A note with a time on the list of a day.
struct TodayNote {
    QString id = newId();
    QString text;
    Time at = Time::now();
    bool done = false;
    QString by;

    template <class V> void fields(V& v);
};
