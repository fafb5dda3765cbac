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
    const Edit edit(*this);
    Job& own = change(job);
    QHash<QString, CheckResult> answered;
    for (const CheckResult& check : std::as_const(own.checks)) answered[check.key] = check;
    QList<CheckResult> fresh = checklistFor(typeOfDevice(own.deviceId));
    for (CheckResult& check : fresh) check = answered.value(check.key, check);

    // It stands after the scan's checks and before those added by hand.
    QList<CheckResult>& checks = own.checks;
    checks.removeIf([](const CheckResult& check) { return !check.automated && !check.isCustom(); });
    qsizetype place = checks.size();
    while (place > 0 && !checks[place - 1].automated) --place;
    checks = checks.first(place) + fresh + checks.sliced(place);
    touch(own);
}

void AppStore::applyScan(Ref<Job> job, const ScanResult& scan) {
    const Edit edit(*this);
    Job& own = change(job);
    own.checks.removeIf([](const CheckResult& check) { return check.automated; });
    own.checks = scan.checks + own.checks;
    own.scannedAt = scan.at;
    own.scanProfile = scan.profile;
    if (own.status == JobStatus::intake) own.status = JobStatus::diagnosing;

    const auto score = HealthScore::evaluate(own.checks).score;
    systemNote(own,
               trn(double(scan.checks.size()), "Live {platform} scan: {n} automated check, health {score}",
                   "Live {platform} scan: {n} automated checks, health {score}",
                   {{"platform", scan.platform}, {"score", score ? QString::number(*score) : tr("n/a")}}));
    touch(own);
}

static void learn(QString& field, const QString& found) {
    if (const QString text = found.trimmed(); !text.isEmpty()) field = text;
}

void AppStore::applyProfileToDevice(Ref<Device> device, const OrderedMap<QString>& profile) {
    const Edit edit(*this);
    Device& own = change(device);
    learn(own.brand, profile.value(u"brand"));
    learn(own.model, profile.value(u"model"));
    learn(own.serial, profile.value(u"serial"));
    learn(own.osVersion, profile.value(u"osVersion"));
    own.os = enumNamed<DeviceOs>(profile.value(u"os").toStdString()).value_or(own.os);

    QStringList hardware;
    if (const QString cpu = profile.value(u"cpu").trimmed(); !cpu.isEmpty()) hardware << cpu;
    if (const QString ram = profile.value(u"ram").trimmed(); !ram.isEmpty()) hardware << ram + " RAM";
    const QString summary = hardware.join(", ");
    if (!own.notes.contains(summary)) own.notes = (own.notes.trimmed() + "\n" + summary).trimmed();
}
