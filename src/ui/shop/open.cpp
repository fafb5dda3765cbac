#include "ui/shop/open.h"
#include "data/store.h"
#include "ui/kit/messages.h"
#include "ui/shared/scan_code.h"

std::function<void(PageIndex)> openPage;
std::function<bool(PageIndex)> canOpenPage;
std::function<Task<>(CheckInFor)> startNewJob;
std::function<Task<std::optional<QString>>(QString)> editCustomer;
std::function<Task<std::optional<QString>>(DeviceRequest)> editDevice;
std::function<Task<std::optional<QString>>(QString)> editPriceItem;
std::function<Task<std::optional<QString>>(std::optional<DeviceType>)> pickPriceItem;
std::function<Element()> usedDevices;
std::function<Task<std::optional<QString>>(QString)> askNewPin;
std::function<Task<bool>(QString)> askToSignIn;
std::function<Task<>()> showNewRecoveryCode;
std::function<Task<>(std::optional<ImportTarget>)> importList;
std::function<Task<>()> backupNow;

Request<JobsWanted> jobsWanted;
Request<QString> jobToSelect;
Request<SettingsTopic> settingsWanted;

Task<> openCustomer(QString customerId) { co_await editCustomer(customerId); }
Task<> openDevice(QString deviceId) { co_await editDevice({.deviceId = deviceId}); }

void openJobs(JobsWanted which) {
    jobsWanted.set(which);
    openPage(jobsPage);
}

void openJob(const QString& jobId) {
    jobToSelect.set(jobId);
    openPage(jobsPage);
}

void openSettings(SettingsTopic topic) {
    settingsWanted.set(topic);
    openPage(settingsPage);
}

Task<> scanAndOpen() {
    if (const auto code = co_await scanCode()) openJobByCode(*code);
}

void openJobByCode(const QString& code) {
    const QString id = code.trimmed(), number = id.toLower();
    const auto isMeant = [&](const auto& job) {
        return job->number.toLower() == number || job->formerNumber.toLower() == number ||
               job->invoiceNumber.value_or(QString()).toLower() == number || job->id == id;
    };
    const auto found = std::ranges::find_if(store->jobs, isMeant);
    if (number.isEmpty() || found == store->jobs.end())
        return snack(tr("No job found for \"{code}\"", {{"code", code}}));
    openJob((*found)->id);
}
