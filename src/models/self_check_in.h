#pragma once

#include "models/device.h"

#include <optional>

// A repair request that a customer typed on the counter tablet.
struct SelfCheckIn {
    QString id = newId();
    Time at = Time::now();
    QString name;
    QString phone;
    QString email;
    DeviceType type = DeviceType::phone;
    QString brand;
    QString model;
    QString problem;
    std::optional<QString> jobId; // made when staff confirmed it
    bool dismissed = false;

    template <class V> void fields(V& v);
};
