#pragma once

#include "util/time.h"

#include <QString>

// An entry of a job's timeline.
struct NoteEntry {
    Time at = Time::now();
    QString author;
    QString text;
    bool internal = true; // for staff only
    bool system = false;  // written by the program

    template <class V> void fields(V& v);
};
