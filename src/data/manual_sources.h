#pragma once

#include "models/device.h"

#include <QList>

// A web page that helps with a device.
struct ManualSource {
    QString title, subtitle;
    QString url;
    bool official = false; // the maker's own, or published by the maker
};
QList<ManualSource> manualSourcesFor(const Device& device);
