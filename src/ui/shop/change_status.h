#pragma once

#include "models/job_status.h"
#include "util/task.h"

#include <QString>

// The stages that a repair goes through, in their order: the statuses that a person can choose.
inline constexpr JobStatus repairStages[]{JobStatus::intake, JobStatus::diagnosing,
                                          JobStatus::awaitingApproval, JobStatus::repairing,
                                          JobStatus::ready};

// Moves a job to another status, after the questions that such a move needs.
Task<> changeStatus(QString jobId, JobStatus to);
