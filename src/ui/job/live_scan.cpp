#include "ui/job/live_scan.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "models/health_score.h"
#include "probing/mac_probe.h"
#include "ui/kit/messages.h"

static const Param platform{"platform", "macOS"};

Task<bool> askToScan(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    if (!job) co_return false;
    const Ref<Device> device = store->device(job->deviceId);
    QStringList paragraphs;
    paragraphs << (device
                       ? tr("A live scan reads the machine Quelmo is running on right now. Only continue if "
                            "that is the customer's {device}.",
                            {{"device", device->title()}})
                       : tr("A live scan reads the machine Quelmo is running on right now. Only continue if "
                            "that is the customer's device."));
    if (device && device->os != DeviceOs::none && !DiagnosticsEngine::hostOs().contains(device->os))
        paragraphs << tr("Note: this device is registered as {os}, but the app is running on {platform}.",
                         {{"os", labelOf(device->os)}, platform});
    paragraphs << tr("The scan is read-only and changes nothing.");
    Question question{.title = tr("Scan this {platform} device?", {platform}),
                      .message = paragraphs.join("\n\n"),
                      .confirmLabel = tr("Run scan"),
                      .cancelLabel = {}};
    co_return co_await confirm(question);
}

Task<QString> scanInto(QString jobId) {
    try {
        const ScanResult found = co_await DiagnosticsEngine::scanThisDevice();
        const auto score = edit([&](AppStore& shop) {
            const Ref<Job> job = shop.job(jobId);
            if (!job) throw Gone();
            shop.applyScan(job, found);
            return HealthScore::evaluate(shop.job(jobId)->checks).score;
        });
        co_return trn(double(found.checks.size()), "Scan complete: {n} check · health {score}",
                      "Scan complete: {n} checks · health {score}",
                      {{"score", score ? QString::number(*score) : tr("n/a")}});
    } catch (const std::exception&) {
        co_return tr("Scan failed: {error}", {{"error", friendlyError(std::current_exception())}});
    }
}

Task<> copySpecs(QString jobId) {
    const Ref<Job> job = store->job(jobId);
    const Ref<Device> device = job ? store->device(job->deviceId) : Ref<Device>();
    if (!device) co_return;
    const OrderedMap<QString> profile = job->scanProfile;
    QStringList lines;
    const auto tell = [&](const char16_t* key, const QString& label) {
        const QString value = profile.value(QStringView(key));
        if (!value.isEmpty()) lines << label + ": " + value;
    };
    tell(u"brand", tr("Brand"));
    tell(u"model", tr("Model"));
    tell(u"serial", tr("Serial number / IMEI"));
    tell(u"osVersion", tr("Operating system"));
    tell(u"cpu", tr("Processor"));
    tell(u"ram", tr("Memory"));
    const QString message = tr("Copy these scanned values into {device}:", {{"device", device->title()}});
    Question question{.title = tr("Update device record?"),
                      .message = message + "\n\n" + lines.join('\n'),
                      .confirmLabel = tr("Update"),
                      .cancelLabel = {}};
    if (!co_await confirm(question)) co_return;
    edit([&](AppStore& shop) {
        if (const Ref<Device> now = shop.device(device->id)) shop.applyProfileToDevice(now, profile);
    });
}
