#include "ui/frame/opening.h"
#include "ui/checkin/check_in.h"
#include "ui/documents/job_papers.h"

Task<> startNewJob(QString customerId, QString deviceId) {
    const auto made = co_await showCheckIn(customerId, deviceId);
    if (!made) co_return;
    openJob(made->id);
    if (made->print) co_await printCheckIn(made->id);
}

void openJob(const QString&) {}
void openCustomer(const QString&) {}
void openJobList(JobList, const std::function<void(int)>&) {}
Task<> scanAndOpen() { co_return; }
