#include "ui/frame/opening.h"
Task<> startNewJob(QString, QString) { co_return; }
void openJob(const QString&) {}
void openCustomer(const QString&) {}
void openJobList(JobList, const std::function<void(int)>&) {}
Task<> scanAndOpen() { co_return; }
