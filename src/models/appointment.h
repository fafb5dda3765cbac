#pragma once

#include "models/new_id.h"
#include "util/time.h"

#include <optional>

struct Appointment {
    QString id = newId();
    QString customerId;
    std::optional<QString> deviceId;
    Time at = Time::now();
    int minutes = 30;
    QString reason;
    std::optional<QString> jobId; // started from this appointment
    bool cancelled = false;
    std::optional<Time> remindedAt;
    QString by;

    template <class V> void fields(V& v);
};
