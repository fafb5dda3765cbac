#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <optional>

// One shift of one person.
struct TimeEntry {
    QString id = newId();
    QString person;
    Time start = Time::now();
    std::optional<Time> end; // none while clocked in
    QString note;
    bool edited = false; // by hand

    Time::Span duration() const { return end.value_or(Time::now()) - start; }

    template <class V> void fields(V& v);
};
