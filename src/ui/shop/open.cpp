#include "ui/shop/open.h"
#include "data/store.h"
#include "ui/kit/messages.h"
#include "ui/shared/scan_code.h"

std::function<void(PageIndex)> openPage;
std::function<bool(PageIndex)> canOpenPage;
Notifier counterOpened;
std::function<void(QString, JobTab)> openJobPage;
std::function<Task<>(CheckInFor)> startNewJob;
std::function<Task<>(QString)> collectJob;
std::function<Task<>(QString, std::optional<double>)> takePayment;
std::function<Task<std::optional<QString>>(QString)> editCustomer;
std::function<Task<std::optional<QString>>(DeviceRequest)> editDevice;
std::function<Task<>(QString, MessageKind)> writeMessage, tellCustomer;
std::function<void(QString, MessageKind)> offerMessage;
std::function<Task<>(QString)> openCustomer;
std::function<Task<>(QString)> openDevice;
std::function<Task<>(QString)> bookAppointment;
std::function<Task<>(QString)> showSaleDone;
std::function<Element()> usedDevices;
std::function<Task<>()> searchEverywhere;
std::function<void()> openActivityLog;
std::function<Task<std::optional<QString>>(QString)> askNewPin;
std::function<Task<bool>(QString)> askToSignIn;
std::function<Task<>()> showNewRecoveryCode;
std::function<Task<>(QString)> openBench;
std::function<Task<>(QString, BenchFor)> openManual;
std::function<Task<>(BenchFor)> openBoardFile;
std::function<Task<>(BenchFor)> openSampleBoard;
std::function<Task<>(QString, ManualKind)> addManual;
std::function<Task<>(std::optional<ImportTarget>)> importList;
std::function<Task<>()> askAboutShop;
std::function<Element(Time, Time)> hoursWorked;
std::function<Task<>()> backupNow;
std::function<Task<>(QString)> takeInvoicePayment;
std::function<Task<>(QString)> payWithGiftCard;
std::function<Task<>(QString)> creditJob;
std::function<Task<std::optional<QString>>(QString)> editPriceItem;
std::function<Task<std::optional<QString>>(std::optional<DeviceType>)> pickPriceItem;
std::function<Task<std::optional<LineItem>>(LineQuestion)> editLine;

Request<JobsWanted> jobsWanted;
Request<SettingsTopic> settingsWanted;

void openJobs(JobsWanted which) {
    jobsWanted.set(which);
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
    const auto isNamed = [&](const auto& job) {
        return job->number.toLower() == number || job->formerNumber.toLower() == number || job->id == id;
    };
    const auto isBilled = [&](const auto& job) {
        return job->invoiceNumber.value_or(QString()).toLower() == number;
    };
    // Labels hold the job's number. With one prefix for both, it may be the invoice number of another job.
    auto found = std::ranges::find_if(store->jobs, isNamed);
    if (found == store->jobs.end()) found = std::ranges::find_if(store->jobs, isBilled);
    if (number.isEmpty() || found == store->jobs.end())
        return snack(tr("No job found for \"{code}\"", {{"code", code}}));
    openJob((*found)->id);
}
