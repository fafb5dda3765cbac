#pragma once

#include "models/job_status.h"
#include "util/task.h"

#include <QString>

// Moves a job to another status, after the questions that such a move needs.
Task<> changeStatus(QString jobId, JobStatus to);
