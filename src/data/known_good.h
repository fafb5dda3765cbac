#pragma once

#include "models/board_reading.h"
#include "models/device.h"

#include <optional>

class AppStore;

// Measurements compared with those of working boards of the same model.

std::optional<double> readingNumber(const QString& typed, ReadingKind kind);

struct KnownGood {
    int count = 0;
    double median = 0;
};
// What was measured on working boards of this model. Looks at all jobs: once for a whole list of readings.
QList<BoardReading> goodReadings(const AppStore& shop, const Device& device);
std::optional<KnownGood> knownGood(const QList<BoardReading>& good, const QString& net, ReadingKind kind);

enum class ReadingMatch { ok, off, unknown };
ReadingMatch compareReading(ReadingKind kind, double measured, double good);
