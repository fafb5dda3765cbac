#include "data/store.h"

#include <QSet>

// Whether a device comes back under the warranty of an earlier repair.

std::optional<Time> AppStore::warrantyEnd(Ref<Job> job) const {
    job = storedOrGiven(job);
    if (job->status != JobStatus::collected || !job->completedAt || job->warrantyDays <= 0) return {};
    return job->completedAt->plusDays(job->warrantyDays).startOfDay();
}

// The same device may have been checked in anew, also for another customer.
static QSet<QString> sameDevices(const Records<Device>& devices, const QString& id, const QString& serial,
                                 QString (*plain)(const QString&)) {
    QSet<QString> ids{id};
    const QString key = plain(serial);
    if (key.size() < 5) return ids;
    for (const Ref<Device>& other : devices)
        if (plain(other->serial) == key) ids << other->id;
    return ids;
}

Ref<Job> AppStore::warrantyJobFor(const QString& deviceId, const QString& excludeJobId) const {
    if (deviceId.isEmpty()) return {};
    const Ref<Device> known = device(deviceId);
    const QSet<QString> ids =
        sameDevices(devices, deviceId, known ? known->serial : QString(), &AppStore::plainCode);
    Ref<Job> latest;
    for (const Ref<Job>& job : jobs) {
        if (!ids.contains(job->deviceId) || job->id == excludeJobId) continue;
        const auto end = warrantyEnd(job);
        if (end && *end > Time::now() && (!latest || job->completedAt > latest->completedAt)) latest = job;
    }
    return latest;
}
