#pragma once

#include "models/device.h"

#include <QList>
#include <QStringList>

// How a common repair proceeds. All texts are English and translated where they are shown.
struct RepairTemplate {
    QString name;
    QList<DeviceType> deviceTypes; // none: every type
    QStringList steps;

    bool appliesTo(DeviceType type) const { return deviceTypes.isEmpty() || deviceTypes.contains(type); }
};

// In the order in which they are offered.
const QList<RepairTemplate>& repairTemplates();
