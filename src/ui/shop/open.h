#pragma once

#include "ui/frame/pages.h"
#include "util/task.h"

// The ways into a record and into a new repair, the same from every screen.

// From the check-in page to the new job and its printed papers.
Task<> startNewJob(QString customerId = {}, QString deviceId = {});
void openJob(const QString& jobId);
Task<> openCustomer(QString customerId);
Task<> openDevice(QString deviceId);
// The jobs page with this filter.
void openJobList(JobList list, const std::function<void(int)>& go);
// Scans a label and opens what it names.
Task<> scanAndOpen();
// The job with this number, also its former one or that of its invoice.
void openJobByCode(const QString& code);
