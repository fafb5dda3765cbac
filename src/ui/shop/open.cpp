#include "ui/frame/opening.h"
#include "data/store.h"
#include "ui/checkin/check_in.h"
#include "ui/customers/customer_dialog.h"
#include "ui/customers/device_dialog.h"
#include "ui/documents/job_papers.h"
#include "ui/frame/data_lock.h"
#include "ui/frame/shell.h"
#include "ui/jobs/job_filters.h"
#include "ui/kit/messages.h"
#include "ui/shared/scan_code.h"

Task<> startNewJob(QString customerId, QString deviceId) {
    if (!mayChangeData()) co_return;
    const auto made = co_await showCheckIn(customerId, deviceId);
    if (!made) co_return;
    openJob(made->id);
    if (made->print) co_await printCheckIn(made->id);
}

void openJob(const QString& jobId) {
    jobToSelect.set(jobId);
    shellGoTo(jobsPage);
}

Task<> openCustomer(QString customerId) { co_await showCustomerDialog(customerId); }
Task<> openDevice(QString deviceId) { co_await showDeviceDialog({.deviceId = deviceId}); }

void openJobList(JobList list, const std::function<void(int)>& go) {
    switch (list) {
    case JobList::late: jobFilterRequest.set("late"); break;
    case JobList::waiting: jobFilterRequest.set("approval"); break;
    case JobList::ready: jobFilterRequest.set("ready"); break;
    }
    go(jobsPage);
}

Task<> scanAndOpen() {
    if (const auto code = co_await scanCode()) openJobByCode(*code);
}

void openJobByCode(const QString& code) {
    const QString id = code.trimmed(), number = id.toLower();
    const auto isMeant = [&](const Ref<Job>& job) {
        return job->number.toLower() == number || job->formerNumber.toLower() == number ||
               job->invoiceNumber.value_or(QString()).toLower() == number || job->id == id;
    };
    const auto found = std::ranges::find_if(store->jobs, isMeant);
    if (number.isEmpty() || found == store->jobs.end())
        return snack(tr("No job found for \"{code}\"", {{"code", code}}));
    openJob((*found)->id);
}
