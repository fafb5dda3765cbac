#include "probing/report_job.h"

namespace {
Ref<Device> deviceOf(const QString& customerId, const DeviceReport& report, AppStore& store) {
    if (!report.serial.isEmpty()) {
        const auto devices = store.devicesOf(customerId);
        const auto isSame = [&](const auto& device) { return device->serial == report.serial; };
        const auto known = std::find_if(devices.rbegin(), devices.rend(), isSame);
        if (known != devices.rend()) return *known;
    }
    const auto device = std::make_shared<Device>();
    device->customerId = customerId;
    device->type = report.type;
    device->notes = report.storage;
    return device;
}
} // namespace

Ref<Job> createJobFrom(const DeviceReport& report, const QString& customerId, AppStore& store) {
    const auto device = deviceOf(customerId, report, store);
    store.upsertDevice(device);
    store.applyProfileToDevice(device, report.profile());
    const auto job = store.createJob(customerId, device->id, tr("USB verification report"));
    store.applyScan(job, report.toScan());
    if (!report.imei.isEmpty()) store.addNote(job, "IMEI " + report.imei, true);
    return job;
}
