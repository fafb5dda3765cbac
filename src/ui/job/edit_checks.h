#pragma once

#include "models/check_result.h"
#include "util/task.h"

#include <QList>
#include <functional>

// What can be done with the checks of a job. A check is found again by its key, since the job may have
// changed meanwhile.

void changeCheck(const QString& jobId, const CheckResult& check, std::function<void(CheckResult&)> change);

Task<> editCheck(QString jobId, CheckResult check); // its details, or away with it
Task<> addCheck(QString jobId);
void passUntested(const QString& jobId);
Task<> reloadChecklist(QString jobId);
