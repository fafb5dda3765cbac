#include "data/known_good.h"
#include "data/store.h"
#include "models/reading_value.h"

#include <cmath>

std::optional<double> readingNumber(const QString& typed, ReadingKind kind) {
    const QString text =
        kind == ReadingKind::diode ? diodeMillivolts(typed) : typed.trimmed().replace(u',', u'.');
    bool isNumber = false;
    const double value = text.toDouble(&isNumber);
    return isNumber && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

static QString plain(const QString& name) { return name.trimmed().toLower(); }

QList<BoardReading> goodReadings(const AppStore& shop, const Device& device) {
    if (plain(device.model).isEmpty()) return {};
    QList<BoardReading> good;
    for (const Ref<Job>& job : shop.jobs) {
        if (job->readings.isEmpty()) continue;
        const Ref<Device> other = shop.device(job->deviceId);
        if (!other || plain(other->brand) != plain(device.brand) ||
            plain(other->model) != plain(device.model))
            continue;
        std::ranges::copy_if(job->readings, std::back_inserter(good), &BoardReading::goodBoard);
    }
    return good;
}

std::optional<KnownGood> knownGood(const QList<BoardReading>& good, const QString& net, ReadingKind kind) {
    if (net.isEmpty()) return {};
    std::vector<double> values;
    for (const BoardReading& reading : good)
        if (reading.kind == kind && reading.net == net)
            if (const auto value = readingNumber(reading.value, kind)) values.push_back(*value);
    if (values.empty()) return {};
    std::ranges::sort(values);
    const size_t middle = values.size() / 2;
    const double median = values.size() % 2 ? values[middle] : (values[middle - 1] + values[middle]) / 2;
    return KnownGood{int(values.size()), median};
}

ReadingMatch compareReading(ReadingKind kind, double measured, double good) {
    const auto least = [kind] { // near zero, a share of the value would be less than meters can tell
        switch (kind) {
        case ReadingKind::diode: return 5.0;
        case ReadingKind::resistance: return 1.0;
        case ReadingKind::capacitance: return 0.5;
        case ReadingKind::voltage:
        case ReadingKind::acVoltage: break;
        }
        return 0.05;
    };
    const double share = kind == ReadingKind::resistance ? 0.2 : 0.1;
    const double allowed = std::max(least(), share * std::fabs(good)) + 1e-12;
    return std::fabs(measured - good) <= allowed ? ReadingMatch::ok : ReadingMatch::off;
}
