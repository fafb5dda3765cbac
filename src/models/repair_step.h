#pragma once

#include <QString>

struct RepairStep {
    QString label;
    bool done = false;

    template <class V> void fields(V& v);
};
