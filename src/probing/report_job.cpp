#include "probing/report_job.h"

static Ref<Device> deviceOf(const QString& customerId, const DeviceReport& report, AppStore& shop) {
    const auto devices = shop.devicesOf(customerId);
    const auto isSame = [&](const auto& device) { return device->serial == report.serial; };
    const auto known = std::find_if(devices.rbegin(), devices.rend(), isSame);
    if (!report.serial.isEmpty() && known != devices.rend()) return *known;
    return shop.upsertDevice({.customerId = customerId, .type = report.type, .notes = report.storage});
}

Ref<Job> createJobFrom(const DeviceReport& report, const QString& customerId, AppStore& shop) {
    const AppStore::Edit whole(shop);
    const auto device = deviceOf(customerId, report, shop);
    shop.applyProfileToDevice(device, report.profile());
    const auto job = shop.createJob(customerId, device->id, tr("USB verification report"));
    shop.applyScan(job, report.toScan());
    if (!report.imei.isEmpty()) shop.addNote(job, "IMEI " + report.imei, true);
    return shop.job(job->id);
}
