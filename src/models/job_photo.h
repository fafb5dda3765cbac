#pragma once

#include "util/time.h"

#include <QString>

struct JobPhoto {
    QString file; // its name among the media
    QString caption;
    bool goodBoard = false; // a known-good board of the same model, for comparison
    Time at = Time::now();

    template <class V> void fields(V& v);
};
