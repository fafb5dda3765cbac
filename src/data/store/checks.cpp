#include "data/checklists.h"
#include "data/store.h"
#include "models/health_score.h"

#include <QHash>

// A job's checklist, and what scans find out about a device.

DeviceType AppStore::typeOfDevice(const QString& deviceId) const {
    const Ref<Device> known = device(deviceId);
    return known ? known->type : DeviceType::other;
}

void AppStore::reloadChecklist(Ref<Job> job) {
    job = live(job);
    QHash<QString, CheckResult> answered;
    for (const CheckResult& check : std::as_const(job->checks)) answered[check.key] = check;
    QList<CheckResult> fresh = checklistFor(typeOfDevice(job->deviceId));
    for (CheckResult& check : fresh) check = answered.value(check.key, check);

    // It stands after the scan's checks and before those added by hand.
    QList<CheckResult>& checks = job->checks;
    checks.removeIf([](const CheckResult& check) { return !check.automated && !check.isCustom(); });
    qsizetype place = checks.size();
    while (place > 0 && !checks[place - 1].automated) --place;
    checks = checks.first(place) + fresh + checks.sliced(place);
    touch(job);
}

void AppStore::applyScan(Ref<Job> job, const ScanResult& scan) {
    job = live(job);
    job->checks.removeIf([](const CheckResult& check) { return check.automated; });
    job->checks = scan.checks + job->checks;
    job->scannedAt = scan.at;
    job->scanProfile = scan.profile;
    if (job->status == JobStatus::intake) job->status = JobStatus::diagnosing;

    const auto score = HealthScore::evaluate(job->checks).score;
    systemNote(*job,
               trn(double(scan.checks.size()), "Live {platform} scan: {n} automated check, health {score}",
                   "Live {platform} scan: {n} automated checks, health {score}",
                   {{"platform", scan.platform}, {"score", score ? QString::number(*score) : tr("n/a")}}));
    touch(job);
}

static void learn(QString& field, const QString& found) {
    if (const QString text = found.trimmed(); !text.isEmpty()) field = text;
}

void AppStore::applyProfileToDevice(Ref<Device> device, const OrderedMap<QString>& profile) {
    device = storedOrGiven(devices, device);
    learn(device->brand, profile.value(u"brand"));
    learn(device->model, profile.value(u"model"));
    learn(device->serial, profile.value(u"serial"));
    learn(device->osVersion, profile.value(u"osVersion"));
    device->os = enumNamed<DeviceOs>(profile.value(u"os").toStdString()).value_or(device->os);

    QStringList hardware;
    if (const QString cpu = profile.value(u"cpu").trimmed(); !cpu.isEmpty()) hardware << cpu;
    if (const QString ram = profile.value(u"ram").trimmed(); !ram.isEmpty()) hardware << ram + " RAM";
    const QString summary = hardware.join(", ");
    if (!device->notes.contains(summary))
        device->notes = (device->notes.trimmed() + "\n" + summary).trimmed();
    changed();
}
