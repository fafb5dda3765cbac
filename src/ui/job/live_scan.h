#pragma once

#include "util/task.h"

#include <QString>

// The live scan examines the computer that the program runs on, as the device of a job.

Task<bool> askToScan(QString jobId);
// Puts what it finds on the job. Gives the sentence that tells how it went.
Task<QString> scanInto(QString jobId);
// Copies what the scan found into the device's record.
Task<> copySpecs(QString jobId);
